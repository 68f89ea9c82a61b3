// Where contents that are larger than a page are cut, and what then shows of them. All in layout pixels.
#pragma once

#include <compare>
#include <memory>
#include <vector>

namespace control {

struct Band;
struct Placed;

struct Span {
    enum Kind {
        Thing,
        Line,  // of text
        Tie,  // of a heading to what stands below it, or of a label to its field: anything else is cut before
        Title  // over several columns: it is cut before anything else
    };
    int begin = 0;
    int end = 0;
    Kind kind = Thing;
    auto operator<=>(const Span&) const = default;
};

// What is not to be cut, along one direction.
class WholeSpans {
  public:
    WholeSpans() = default;
    explicit WholeSpans(std::vector<Span> spans);

    // The last place up to the limit that cuts none of them. Those that hang together over more than a page
    // are cut where it is full, through as few as possible.
    int cutBetween(int from, int limit, int page) const;
    bool partsHeading(int place) const;
    // Where the uppermost line begins that is cut there; the place itself when none is.
    int lineCutAt(int place) const;

  private:
    std::vector<Span> reaching(int first, int last) const;  // into what lies between
    int cutWithin(int first, int last) const;

    std::vector<Span> single_;  // by where they begin
    int longest_ = 0;
    std::vector<Span> joined_;  // in order and apart
};

// A header of a report within the block: what is cut between its end and `until` goes on below it.
struct Heading {
    const Band* band = nullptr;
    Span place;
    int until = 0;
};

// Places at which a block may go on on another page, and those where it must, in order.
struct Cuts {
    WholeSpans whole;
    std::vector<int> must;
    std::vector<Heading> headings;
    int end = 0;  // of what the block says: empty room below needs no page
    int row = 0;  // where the row begins, below the headers of its groups

    // Those that shall stand again above what follows that place. None where several reports stand side by
    // side, or where they would leave little room.
    std::vector<Heading> headingsAt(int place, int room) const;
};

// Takes what stands in a block, from top to bottom; texts are already broken into lines.
class CutFinder {
  public:
    explicit CutFinder(int room);
    CutFinder(const CutFinder&) = delete;
    CutFinder& operator=(const CutFinder&) = delete;
    ~CutFinder();

    void add(const Placed& one);
    Cuts found();

  private:
    struct Found;
    std::unique_ptr<Found> found_;
};

// Leaves of a text, a frame or a ground what lies within the span. Others are cut by drawing. Lines that end
// above the cut stand on the page before.
void Crop(Placed& one, Span shown, int cut);

}  // namespace control
