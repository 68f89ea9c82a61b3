// The texts of a graph: what they say, how large they are, and where there is room for them. A text that
// would leave the graph or lie on another one is left out.
#pragma once

#include <array>
#include <map>
#include <optional>

#include "looks/graph/graph.h"
#include "win32/owned.h"

namespace looks::graph {

struct Box {
    double left = 0, top = 0, right = 0, bottom = 0;
    double width() const { return right - left; }
    double height() const { return bottom - top; }
    POINTF middle() const { return {(left + right) / 2, (top + bottom) / 2}; }
};

// Of some length at most this share is for texts, but a word or two where there is little.
double RoomForTexts(double length, double share);

// How a text is turned: counter-clockwise, by tenths of a degree, as fonts are.
class Turn {
  public:
    explicit Turn(int angle);
    int angle() const { return angle_; }      // from 0 to 3599
    bool isLevel() const { return y_ == 0; }  // maybe upside down

    // The room that it takes.
    double width(double length, double height) const;
    double height(double length, double height) const;
    // How long it may be in some room.
    double longest(const Box& room, double height) const;
    // The room of a text whose nearer end touches a point; `outwards` leads from there to the text.
    Box beside(POINTF point, POINTF outwards, double length, double height) const;
    // What stands so far to the right and below the middle, as seen by who reads the text.
    POINTF at(POINTF middle, double along, double down) const {
        return {middle.x + along * x_ - down * y_, middle.y + along * y_ + down * x_};
    }
    // How far apart such texts have to begin, one after the other across `outwards`.
    double apart(POINTF outwards, double length, double height) const;

  private:
    int angle_;
    double x_, y_;  // to where it reads, on the screen
};

// What a text may speak of.
struct Subject {
    zve::Value series{}, category{}, value{};
};

// An axis has texts along it and, as its label, a name.
constexpr int TextPart(ZVE_AXIS axis) {
    return kGraphAxisTexts + axis;
}
constexpr int LabelPart(ZVE_AXIS axis) {
    return kGraphAxisLabels + axis;
}

// Of the values that the axis shows, and of the names along it.
zve::Type TypeOf(const ZVE_GRAPHAXIS& axis);

// Whether the values decide how they are shown.
bool IsGeneral(std::string_view format);

class Texts {
  public:
    Texts(const ZVE_GRAPH& graph, SIZE size, std::vector<Text>& placed);
    ~Texts();
    Texts(const Texts&) = delete;
    Texts& operator=(const Texts&) = delete;

    // In the part's format, or what its expression makes of the subject. The format is for a part without
    // one.
    std::string say(int part, const zve::Value& value, zve::Type type, const Subject& subject,
                    const std::string& format = {});

    // What the part's format says for the value.
    std::optional<DWORD> colorFor(int part, const zve::Value& value, zve::Type type) const;

    int lineHeight(int part) { return fontOf(part).height; }
    // Lets lines be that high at most, down to what the graph itself would choose.
    void limitHeight(int part, double most);
    Turn turnOf(int part) const { return Turn(zveGraphGetDispAttr(graph_, part).font.escapement); }
    int width(int part, std::string_view text);
    int widest(int part, std::span<const std::string> texts);
    std::string shortened(int part, const std::string& text, double width);
    // At blanks; the last line is shortened. Empty: a word is wider than the lines.
    std::vector<std::string> broken(int part, const std::string& text, double width, int lines);

    // False: there is no room.
    bool put(int part, const std::string& text, POINTF middle, const Turn& turn = Turn(0),
             std::optional<DWORD> color = {});
    // All or none. False: not all have room.
    bool putAll(int part, std::span<const std::string> texts, std::span<const POINTF> middles,
                const Turn& turn);
    // Of something so long that stands between the beginning and the end as the part is aligned.
    double alignedMiddle(int part, double length, double begin, double end) const;

  private:
    struct Font {
        LOGFONT description;
        win32::Owned<HFONT> handle;
        int height = 0;
    };
    const Font& fontOf(int part);
    void make(Font& font);
    bool isFree(const Text& text) const;
    zve::Evaluator* expressionOf(int part);

    class Speech;  // lets expressions ask for the subject
    const ZVE_GRAPH& graph_;
    SIZE size_;
    const win32::WindowDC dc_;  // of the screen, also for paper, so that both show the same
    std::vector<Text>& placed_;
    std::array<Font, kGraphPartCount> fonts_;
    std::unique_ptr<Speech> speech_;
    std::map<int, std::unique_ptr<zve::Evaluator>> expressions_;
};

}  // namespace looks::graph
