// What numbers of the object language stand for when something is drawn: alignments, borders and edit styles.
#pragma once

#include "looks/attribute.h"

namespace looks {

constexpr int kRightToLeftAlignment = 4;
// Flags as DrawText takes them.
UINT AlignmentFlags(int alignment);
UINT ButtonFlags(int horizontal, int vertical);
// Unknown codes mean no border.
int ValidBorder(int border);
// The border that an object states; frames that only the program draws don't count.
int BorderOfObject(int border);

// ---- Backgrounds, brushes and fonts ----
BackgroundLook BackgroundOf(int mode, DWORD color);
// A brush by the object's style: 0 to 5 hatched, 6 solid, 7 transparent.
BrushLook BrushOf(int style, DWORD color);
int StyleOfBrush(const BrushLook& look);
PenLook PenOf(int style, int pixels, DWORD color);
// Pitch: 1 fixed, 2 variable; family: 1 Roman to 5 decorative.
BYTE PitchAndFamily(int pitch, int family);

// ---- A column's edit style word ----
// What the style draws around the text beside the column's own border: a drop-down or spin button.
int BorderOfStyle(std::uint32_t editStyle);
// How the marks of check boxes and radio buttons look; flat ones are as large as the text.
enum BoxStyle { kFlatBox = 1, kSunkenBox, kPlainBox };
BoxStyle BoxOfStyle(std::uint32_t editStyle);
bool HasTextOnLeft(std::uint32_t editStyle);

}  // namespace looks
