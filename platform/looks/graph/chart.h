// Graphs with axes: all but the pies.
#pragma once

#include <array>

#include "looks/graph/colors.h"
#include "looks/graph/kind.h"
#include "looks/graph/scale.h"
#include "looks/graph/space.h"
#include "looks/graph/table.h"

namespace looks::graph {

class Chart {
  public:
    Chart(const ZVE_GRAPH& graph, std::span<const DataPoint> points, const Table& table, Texts& texts,
          std::vector<Shape>& shapes);
    void layOut(const Box& room);

  private:
    // A place on an axis with its text.
    struct Mark {
        double at = 0;
        std::string text;
        std::optional<DWORD> color{};  // of the text, where its format names one
    };

    bool isAtLeft(ZVE_AXIS axis) const { return (axis == kValuesAxis) != kind_.isLying; }
    void makeScales();
    double depthFor(const Box& room) const;

    // ---- Texts along the axes, and the room for them (axis_texts.cpp)
    const std::vector<Mark>& marksOf(ZVE_AXIS axis);
    std::vector<Mark> makeMarks(ZVE_AXIS axis);
    bool isPercent(ZVE_AXIS axis) const;
    zve::Value valueAt(ZVE_AXIS axis, double mark) const;
    std::string say(ZVE_AXIS axis, const zve::Value& value, const std::string& format);
    double shortestStep(ZVE_AXIS axis);
    double widestOf(ZVE_AXIS axis);
    void placeSpace();
    void makeRoomAside(Box& room, ZVE_AXIS left);
    double reachAtLeft(ZVE_AXIS left);
    double roomAside(int part, double widest, double most) const;
    void makeRoomForEnds(Box& room, ZVE_AXIS below);
    bool placeWithin(Box room);  // false: some texts below are missing
    POINTF edgeOf(ZVE_AXIS axis, double along) const;
    bool isMeasured(ZVE_AXIS axis) const { return axis == kValuesAxis || categories_; }
    // Its texts are words, which may be broken and shortened. Half a number would be a wrong one.
    bool hasWords(ZVE_AXIS axis) const;
    bool arrangeBelow(const Box& room);
    double longestAtLeft(ZVE_AXIS axis);
    void labelAtLeft(ZVE_AXIS axis);
    void labelBelow(ZVE_AXIS axis);
    void putLines(int part, const std::vector<std::string>& lines, const Mark& mark, POINTF top);
    void putSlanted(int part, const Mark& mark, POINTF top);
    // Series that stand behind each other have an axis of their own, along the floor.
    bool hasDepthAxis() const { return kind_.isDeep && (graph_.useSeries || table_.series.size() > 1); }
    void labelDepth();
    bool isNamedAtLeft(ZVE_AXIS axis) const { return axis != kSeriesAxis && isAtLeft(axis); }
    Turn nameTurn(ZVE_AXIS axis) const;
    double longestName(ZVE_AXIS axis, const Box& beside) const;
    double roomForName(ZVE_AXIS axis) const;
    void putName(ZVE_AXIS axis, const Box& beside);
    void nameAxes();
    bool isNamed(ZVE_AXIS axis) const;
    int everyOf(ZVE_AXIS axis, double step, double needed) const;

    // ---- Lines behind and around the values (grid.cpp)
    void drawWalls();
    void drawGrid(ZVE_AXIS axis);
    void drawAxis(ZVE_AXIS axis);
    void drawDepthAxis();
    void drawTics(ZVE_AXIS axis, double along, int tic, double length);
    void drawTic(POINTF edge, POINTF outwards, int tic);
    void drawCross(ZVE_AXIS axis, double along, int style, COLORREF color);
    void line(std::vector<POINTF> points, int style, COLORREF color, double width = 1);

    // ---- Values (bars_and_lines.cpp)
    struct Bar {
        std::size_t series = 0;
        double first = 0, last = 0;  // along the categories
        double low = 0, high = 0;
        double front = 0, back = 0;
    };
    void drawBars();
    std::vector<Bar> bars() const;
    void drawBox(const Bar& bar);
    void face(std::vector<POINTF> corners, COLORREF color);
    void drawCurves();
    void drawOverlays();
    std::vector<std::vector<Spot>> runsOf(std::size_t series) const;
    template <class IsGap>
    std::vector<std::vector<Spot>> runsOf(const Table::Row& values, const IsGap& isGap) const;
    void drawArea(std::size_t series, const std::vector<Spot>& run);
    void drawLine(std::size_t series, const std::vector<Spot>& run);
    void drawRibbon(const std::vector<Spot>& run, double back, COLORREF color);
    bool hasRoomForPoints() const;
    std::vector<POINTF> curve(const std::vector<Spot>& spots) const;
    void drawPoints();
    void drawPoint(POINTF middle, double radius, COLORREF color);
    void dropLines(const Spot& spot);
    struct Layer {
        double front = 0;
        double back = 0;
    };
    Layer layerOf(std::size_t series) const;
    double placeOf(std::size_t category) const;

    const ZVE_GRAPH& graph_;
    std::span<const DataPoint> points_;
    const Table& table_;
    Texts& texts_;
    std::vector<Shape>& shapes_;
    Kind kind_;
    Colors colors_;
    std::optional<Scale> values_;
    std::optional<Scale> categories_;  // of points in a plane
    std::optional<Space> space_;

    std::array<std::optional<std::vector<Mark>>, kAxisCount> marks_;
    std::array<std::string, kAxisCount> names_;
    Box room_;
    double textsLeft_ = 0;  // where the texts around the values may begin
    double textsRight_ = 0;
    bool hasTexts_ = true;
    bool showsDepth_ = false;  // the texts of the series behind each other
    bool hasNames_ = true;     // of the axes
    // Of the texts below the graph
    enum class Below { Level, Broken, Slanted } below_ = Below::Level;
    Turn belowTurn_{0};
    double belowTop_ = 0;  // from the values on
    double belowHeight_ = 0;
};

}  // namespace looks::graph
