// A graph control with its rows: the points that its expressions make of them, and the drawing. Rows that
// arrive are taken up without looking at those before them.
#pragma once

#include <map>
#include <unordered_map>
#include <unordered_set>

#include "control/layout/codes.h"
#include "engine/access/scope.h"
#include "looks/graph/graph.h"

namespace control {

// Its categories have the colours, and it has no series.
bool IsPie(const zve::Element& graph);

class Graph {
  public:
    enum Range { AllRows = 0, PageRows = -1 };  // above: the rows of that group

    Graph(const ZVE_OBJECT& object, const ZVE_CONTROL& control, const zve::RowSource& rows,
          const std::map<int, Codes>& codes);

    void rowsChanged();
    void rowsAdded();
    std::shared_ptr<const looks::graph::Drawing> draw(const std::shared_ptr<const ZVE_GRAPH>& look, long row,
                                                      SIZE size);

  private:
    struct Item {
        ZVE_GRAPHVALUE shown;
        std::unique_ptr<zve::Evaluator> evaluator;  // for each row
        std::optional<zve::Expression> total;       // over all rows of a point
        const Codes* codes = nullptr;               // of a column that shows its values by texts

        zve::Value valueIn(long row) const;
    };
    struct Point {
        bool isOverlay = false;
        zve::Value series{};
        zve::Value category{};
        std::vector<zve::Value> sums{};
        std::vector<long> rows{};
    };
    // The points of the rows that begin with one row.
    struct Gathered {
        long last = 0;
        std::vector<Point> points;
        std::unordered_map<std::string, std::size_t> numbers;

        std::shared_ptr<const ZVE_GRAPH> look;
        SIZE size;
        std::shared_ptr<const looks::graph::Drawing> drawing;
    };

    std::vector<Item> compile(std::string_view text, const zve::ObjectScope& scope) const;
    static zve::Value nameIn(const std::vector<Item>& items, long row);
    template <class Each>
    void eachEvaluator(const Each& each);
    zve::RowRange rangeAt(long row) const;
    const std::vector<Item>& valuesOf(const Point& point) const {
        return point.isOverlay ? overlays_ : values_;
    }
    void take(Gathered& gathered, long row);
    void take(Gathered& gathered, const std::string& key, Point first, long row);
    zve::Value seriesOf(const zve::Value& series, const Item& item) const;
    std::vector<looks::graph::DataPoint> pointsOf(const Gathered& gathered) const;
    const std::vector<zve::Value>& allNames();
    zve::Value totalOf(const zve::Expression& expression, const std::vector<long>& rows) const;

    const zve::RowSource& rows_;
    const std::map<int, Codes>& codes_;  // by column
    int range_;
    bool keepsRows_;  // of points in a plane each shows
    bool isPie_;      // a share is reckoned over all rows of its category
    std::vector<Item> series_;
    std::vector<Item> category_;
    std::vector<Item> values_;
    std::vector<Item> overlays_;         // in one series each, whatever the others are parted by
    std::map<long, Gathered> gathered_;  // by first row
    // Of all rows, also where a graph shows some of them: what has a colour.
    std::vector<zve::Value> names_;
    std::unordered_set<std::string> known_;
    long named_ = 0;  // rows
};

}  // namespace control
