// What picking a function, a column or a mask from a list does to the text that is being written: it goes in
// at the caret, and what the person has to replace in it is selected.
#pragma once

#include <span>
#include <string>
#include <string_view>

#include "win32/win32.h"

void pzvInsertTemplateText(HWND dialog, int editId, std::string_view text);
// The button's text, between blanks.
void pzvInsertOperator(HWND dialog, int editId, int button);

// A list box of what can be inserted.
void pzvOfferInserts(HWND dialog, int list, std::span<const std::string> shown);
// The one that was just picked, which can be picked again at once. Empty: none was.
std::string pzvPickedInsert(HWND dialog, int list, std::span<const std::string> inserts);

// Begins the text so that what is picked first continues it, and doesn't replace it.
void pzvBeginInserting(HWND dialog, int editId, const std::string& text);
