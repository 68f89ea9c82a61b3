// The design of a rich text: its parts are written in windows on the surface, with the names of the fields in
// their places. What a person writes becomes part of the design after a pause, and before anything else
// happens to it.
#pragma once

#include <array>

#include "painter/object/painter.h"
#include "richtext/richtext.h"

class PZV_RICHTEXTDESIGN {
  public:
    explicit PZV_RICHTEXTDESIGN(PZV_PAINTER& painter);
    ~PZV_RICHTEXTDESIGN();
    PZV_RICHTEXTDESIGN(const PZV_RICHTEXTDESIGN&) = delete;
    PZV_RICHTEXTDESIGN& operator=(const PZV_RICHTEXTDESIGN&) = delete;

    void layOut();                                 // the surface has another size
    void follow();                                 // the design may be another one, or the tool
    void take();                                   // what was written
    bool isWriting() const { return isWriting_; }  // some of it wasn't taken yet
    unsigned writtenStep() const;                  // the text of the step that this will be; 0: of none

    // What a window reports: EN_… and KXDN_….
    void answer(HWND text, unsigned notification);
    // The timer of the design view: when it rings, what was written is taken.
    static constexpr UINT kTimer = 3, kPause = 600;

    HWND active() const { return parts_[active_].window; }
    // Detail, header or footer, as menus count them.
    unsigned activePart() const { return static_cast<unsigned>(active_); }
    bool choosePart(unsigned part);  // false when the text has none
    zve::PropertyId ground() const;  // the colour behind the caret: fields have one of their own
    // Sends a message to the active text. What it changes, and what was written before, are steps of their
    // own.
    LRESULT send(RTC_MESSAGE message, WPARAM wParam = 0, LPARAM lParam = 0);
    void insertFile();
    void editProperties();  // of the field with the caret, or of all texts

  private:
    struct Part {
        zve::Section band;
        unsigned barText;
        HWND window = nullptr;
        std::string source{};        // as the design has it
        richtext::Document shown{};  // as the window had it then
    };

    void createRuler();
    void show(Part& part);
    bool knowsField(std::string_view name) const;
    void showNewFields(const Part& part, richtext::Document& text);
    void setOptions(const Part& part, const ZVE_RICHTEXTSETTINGS& settings) const;
    void placeField(PZV_KIND tool);
    void insertCompute(const std::string& expression, const std::string& name);
    void insertField(const zve::Element& field);
    void insertColumn(int number);  // from 1
    void insertText(const std::string& path);
    void insertPicture(const std::string& path);

    PZV_PAINTER& painter_;
    std::array<Part, 3> parts_;
    HWND ruler_ = nullptr;
    std::size_t active_ = 0;
    bool isWriting_ = false;
    mutable unsigned writtenStep_ = 0;  // once it was asked for: menus and toolbars do several times
    bool erases_ = false;               // the last change came by Backspace
    unsigned commandStep_ = 0;          // the text of the step that a command makes; 0: none does, or any
};
