#include "control/layout/plan.h"

#include <algorithm>
#include <set>

#include "control/layout/grid.h"
#include "control/layout/measuring.h"
#include "control/layout/text_breaking.h"
#include "engine/access/scope.h"
#include "engine/iterator/edit_options.h"
#include "engine/iterator/edit_style.h"
#include "engine/object/column_type.h"
#include "engine/object/processing.h"
#include "engine/property/letter_case.h"
#include "newobject/newobject.h"

namespace control {

Item::Item(const ZVE_CONTROL& control, const FormReader& reader)
    : kind(zveGetControlKind(control)), control_(&control), reader_(&reader), form_(reader.read(control)) {}

int Item::shownWidth() const {
    const auto [left, right] = std::minmax(form_.place.left, form_.place.right);
    return (printedRight ? std::min<int>(printedRight, right) : right) - left;
}

bool Item::holdsText() const {
    using enum ZVE_CONTROLKIND;
    const bool isCell =
        kind == COLUMN && !showsPicture && !(editStyle & (kCheckBoxStyle | kRadioButtonsStyle));
    return isCell || kind == TEXT || kind == COMPUTE;
}

bool Item::stretches() const {
    using enum ZVE_CONTROLKIND;
    return kind == LINE || kind == RECTANGLE || kind == ELLIPSE || kind == ROUNDRECTANGLE || kind == GROUPBOX;
}

bool Item::showsOnlyLetters() const {
    const looks::Look& look = form_.look;
    const bool isText = kind == ZVE_CONTROLKIND::TEXT || kind == ZVE_CONTROLKIND::GROUPBOX;
    return isText && isStill && !look.border && !looks::IsOpaque(*look.background);
}

namespace {

bool MayFillItsPlace(const looks::Look& look) {
    return look.textFlags & looks::kJustifiedText || look.rightToLeft || look.font->font.escapement;
}

}  // namespace

Span Item::lettersOf(const looks::Look& look, int width, HDC dc, TextBreaker& breaker) const {
    if (MayFillItsPlace(look)) return {0, width};
    const int length = std::min<int>(breaker.textSize(dc, look, width).cx, width), spare = width - length;
    const int before = kind == ZVE_CONTROLKIND::GROUPBOX ? std::min(looks::kCaptionGap, spare)
                       : look.textFlags & DT_CENTER      ? spare / 2
                       : look.textFlags & DT_RIGHT       ? spare
                                                         : 0;
    return {before, before + length};
}

const Form& Item::in(long row) {
    if (changing_.empty()) return form_;
    std::string key;
    std::vector<std::string> values;
    for (Changing& each : changing_) {
        values.push_back(zve::plainText(each.evaluator->evaluate(row)));
        key += values.back() + '\n';
    }
    if (const auto known = changed_.find(key); known != changed_.end()) return known->second;
    // Most properties take few values; a place that follows an amount takes one for each row.
    constexpr std::size_t kKept = 256;
    if (changed_.size() >= kKept) changed_.clear();
    ZVE_CONTROL changed = *control_;
    for (std::size_t i = 0; i < changing_.size(); ++i)
        if (!values[i].empty()) changed.attributes[changing_[i].attribute].value = std::move(values[i]);
    return changed_.emplace(std::move(key), reader_->read(changed)).first->second;
}

DWORD Band::colorIn(long row) const {
    if (!colorExpression) return color;
    const auto number = zve::toDouble(colorExpression->evaluate(row));
    return number ? static_cast<DWORD>(static_cast<std::int64_t>(*number)) : color;
}

std::string Band::pointerIn(long row) const {
    std::string name;
    if (pointerExpression) name = zve::plainText(pointerExpression->evaluate(row));
    return name.empty() ? pointer : name;
}

namespace {

constexpr zve::PropertyId kPlaces[] = {"x", "y", "width", "height", "x1", "y1", "x2", "y2"};

int RightOf(const Item& item) {
    const RECT& place = item.usual().place;
    return std::max(place.left, place.right);
}

bool BeginsOnTheLeft(const looks::Look& look) {
    return !(look.textFlags & (DT_CENTER | DT_RIGHT)) && !MayFillItsPlace(look);
}

// Behind a text that begins on the left nothing shows.
bool HasEmptyEnd(const Item& item) {
    return item.showsOnlyLetters() && BeginsOnTheLeft(item.usual().look);
}

// A group's name has a field for the longest that the database could hold.
bool IsGroupsName(const Band& band, const Item& item) {
    const looks::Look& look = item.usual().look;
    return band.kind == ZVE_BANDKIND::GROUP_HEADER && item.kind == ZVE_CONTROLKIND::COLUMN && !look.border &&
           !looks::IsOpaque(*look.background) && BeginsOnTheLeft(look);
}

Span UsualLettersOf(const Item& text, HDC dc, TextBreaker& breaker) {
    const RECT& place = text.usual().place;
    return text.lettersOf(text.usual().look, place.right - place.left, dc, breaker);
}

}  // namespace

class PlanMaker {
  public:
    PlanMaker(Plan& plan, const ZVE_OBJECT& object, const zve::RowSource& rows, const FormReader& reader)
        : plan_(plan), object_(object), rows_(rows), reader_(reader), scope_(object) {}

    void make() {
        const ZVE_OBJECTSETTINGS settings = zveGetObjectSettings(&object_);
        const zve::Processing processing = zve::processingOf(object_.object);
        plan_.isOneGraph = processing == zve::Processing::Graph;
        plan_.rowsPerDetail = std::max(settings.rowsPerDetail, 1);
        describe(plan_.ground, settings.color, COLORNUMBER_WINDOW, settings.pointer);
        makeColumns();
        makeFields();
        plan_.isRichText = processing == zve::Processing::RichText;
        if (plan_.isRichText) return makeRichTextBands();
        for (const ZVE_BAND& band : zveGetBands(&object_)) add(band);
        if (IsGrid(object_)) addGridLines(settings.gridLines);
        plan_.isCrosstab = processing == zve::Processing::Crosstab;
        if (plan_.isCrosstab) findHeadings();
        findPrintedWidth();
        findTitles();
    }

  private:
    std::unique_ptr<zve::Evaluator> evaluator(std::string_view text) const {
        std::string error;
        auto expression = zve::Expression::compile(text, scope_, error);
        return expression ? std::make_unique<zve::Evaluator>(std::move(*expression), rows_) : nullptr;
    }

    void addGridLines(int shown) {
        enum { kAlways, kNever, kOnScreen, kOnPaper };
        std::vector<int> lines;
        const std::vector<GridColumn> columns = GridColumns(object_);
        for (std::size_t i = 0; i < columns.size(); ++i) {
            const int right = reader_.pixelsX(columns[i].right);
            const int next = i + 1 < columns.size() ? reader_.pixelsX(columns[i + 1].left) : right + 2;
            lines.push_back((right + next) / 2);
        }
        const auto addTo = [&](Band& band) {
            band.gridLines = lines;
            band.hasLinesOnScreen = shown == kAlways || shown == kOnScreen;
            band.hasLinesOnPaper = shown == kAlways || shown == kOnPaper;
        };
        for (Band& header : plan_.headers) addTo(header);
        addTo(plan_.detail);
    }

    // What tells rows apart stands before all values, and what tells columns apart over some of them.
    void findHeadings() {
        const zve::Element* definition = object_.object.first(zve::Section::CROSSTAB);
        if (!definition) return;
        const ZVE_OBJECT source = zveCrosstabSource(object_);
        std::string error;
        const auto rows =
            zve::Expression::compileList(definition->value("rows"), zve::ObjectScope(source), error);
        if (!rows) return;
        std::set<int> lefts, rights;
        for (const Item& item : plan_.detail.items)
            if (item.column > static_cast<int>(rows->size())) {
                lefts.insert(item.form_.place.left);
                rights.insert(item.form_.place.right);
            }
        if (lefts.empty()) return;
        plan_.rowHeadings = std::max(*lefts.begin(), 0);
        // It may begin behind a wide text, and end behind the last column.
        const auto headsSeveral = [&](const RECT& place) {
            const auto second = lefts.upper_bound(place.left);
            if (place.left < plan_.rowHeadings || second == lefts.end()) return false;
            const auto end = rights.upper_bound(*second);
            return end != rights.end() && *end <= place.right;
        };
        for (Band& header : plan_.headers)
            for (Item& item : header.items) item.headsColumns = headsSeveral(item.form_.place);
    }

    void makeColumns() {
        for (std::size_t number = 1; number <= object_.object.tableColumnCount(); ++number) {
            const zve::Element& column = *object_.object.tableColumn(static_cast<long>(number));
            const int key = static_cast<int>(number);
            if (column.has("compute")) plan_.columns[key] = evaluator(column.value("compute"));
            const ZVE_CONTROL* control = object_.object.columnControl(key);
            // The columns of older objects leave out the states of a check box that have no value.
            const bool saysStates = control && (control->has("checkbox.off") || !column.has("values"));
            std::string values = saysStates ? zve::checkBoxValues(*control) : "";
            if (values.empty()) values = column.value("values");
            if (auto codes = zve::parseCodeTable(values); !codes.empty())
                plan_.codes.emplace(key, Codes(std::move(codes), zve::columnType(column.value("type")).type));
        }
    }

    // Each holds one place for a part of the text, which is as high as its text.
    void makeRichTextBands() {
        plan_.headers.emplace_back().kind = ZVE_BANDKIND::HEADER;
        plan_.footer.kind = ZVE_BANDKIND::FOOTER;
        plan_.detail.fits = true;
        plan_.breaksInside = true;
        for (Band* band : {&plan_.headers.front(), &plan_.detail, &plan_.footer}) {
            band->flows = true;
            band->items.emplace_back(plan_.richText_, reader_).grows = true;
        }
    }

    void makeFields() {
        const auto& elements = object_.object.elements;
        for (std::size_t i = 0; i < elements.size(); ++i)
            if (elements[i].section == zve::Section::COMPUTE)
                plan_.fields[static_cast<int>(i)] = evaluator(elements[i].value("expression"));
    }

    void add(const ZVE_BAND& source) {
        Band& band = place(source);
        band.kind = source.kind;
        const bool isOfGroup =
            band.kind == ZVE_BANDKIND::GROUP_HEADER || band.kind == ZVE_BANDKIND::GROUP_TRAILER;
        if (isOfGroup) band.level = source.level;
        band.height = band.designedHeight = reader_.pixelsY(source.height);
        band.fits = source.autosizesHeight;
        describe(band, source.color, COLORNUMBER_TRANSPARENT, source.pointer);
        band.items.reserve(source.controls.size());
        for (const ZVE_CONTROL* control : source.controls) add(band, *control);
    }

    void describe(Band& band, const ZVE_ATTR& color, DWORD whenUnset, const ZVE_ATTR& pointer) {
        band.color = static_cast<DWORD>(color.number(static_cast<std::int32_t>(whenUnset)));
        if (!color.expression.empty()) band.colorExpression = evaluator(color.expression);
        band.pointer = pointer.value;
        if (!pointer.expression.empty()) band.pointerExpression = evaluator(pointer.expression);
        plan_.hasPointers |= !band.pointer.empty() || band.pointerExpression;
    }

    Band& place(const ZVE_BAND& source) {
        switch (source.kind) {
            case ZVE_BANDKIND::HEADER:
                return plan_.headers.emplace_back();
            case ZVE_BANDKIND::GROUP_HEADER:
                return addGroup(source.group).header;
            case ZVE_BANDKIND::GROUP_TRAILER:
                return plan_.groups[static_cast<std::size_t>(source.level) - 1].trailer;
            case ZVE_BANDKIND::SUMMARY:
                return plan_.summary;
            case ZVE_BANDKIND::FOOTER:
                return plan_.footer;
            case ZVE_BANDKIND::BACKGROUND:
                return plan_.background;
            case ZVE_BANDKIND::FOREGROUND:
                return plan_.foreground;
            default:
                return plan_.detail;
        }
    }

    Group& addGroup(const ZVE_GROUP& source) {
        Group& group = plan_.groups.emplace_back();
        group.header.beginsPage = source.newPage;
        group.resetPageCount = source.resetPageCount;
        for (const std::string& by : source.by) {
            const int column = static_cast<int>(object_.object.columnNumber(by));
            if (column && !plan_.columns.contains(column)) {
                group.by.push_back({column, nullptr});
            } else if (auto key = evaluator(by)) {
                group.by.push_back({0, key.get()});
                plan_.groupKeys.push_back(std::move(key));
            }
        }
        return group;
    }

    void add(Band& band, const ZVE_CONTROL& control) {
        Item& item = band.items.emplace_back(control, reader_);
        item.name = object_.object.nameOfControl(control);
        if (item.kind == ZVE_CONTROLKIND::REPORT) tellApart(item);
        if (item.kind == ZVE_CONTROLKIND::REPORT && band.kind != ZVE_BANDKIND::DETAIL)
            plan_.reportLevels[item.name] = band.level;
        item.grows = control.flag("height.autosize");
        plan_.hasPointers |= control.has("pointer");
        item.slidesLeft = control.flag("slideleft");
        item.beginsPage = item.kind == ZVE_CONTROLKIND::REPORT && control.flag("newpage");
        plan_.breaksInside |= item.beginsPage;
        item.footerAtFoot = item.kind == ZVE_CONTROLKIND::REPORT && !control.flag("trail_footer") &&
                            zve::processingOf(object_.object) == zve::Processing::Composite;
        item.onlyInFirstColumn = control.flag("hidesnaked");
        const std::string_view slide = control.value("slideup");
        item.slidesUp = zve::sameName(slide, "allabove")        ? SlideUp::AllAbove
                        : zve::sameName(slide, "directlyabove") ? SlideUp::DirectlyAbove
                                                                : SlideUp::No;
        band.slides |= item.slidesLeft || item.slidesUp != SlideUp::No;
        band.flows |= item.grows || band.slides;
        band.fits |= item.grows && item.kind == ZVE_CONTROLKIND::REPORT && !band.isOnEachPage();
        band.grows |= item.grows && (band.level || band.kind == ZVE_BANDKIND::SUMMARY);
        if (item.kind == ZVE_CONTROLKIND::COLUMN) describeColumn(item, control);
        band.isForm |= item.column && item.form_.look.border == looks::kLowered;
        // Other bands speak of a group or a page, and have no row above.
        item.hidesRepeats =
            band.kind == ZVE_BANDKIND::DETAIL && (isSparse(item.name) || isSparseColumn(item.column));
        if (item.kind == ZVE_CONTROLKIND::COMPUTE)
            item.value = plan_.fields[static_cast<int>(&control - object_.object.elements.data())].get();
        if (item.value) item.type = item.value->type();
        const bool isInLayer = band.kind == ZVE_BANDKIND::BACKGROUND || band.kind == ZVE_BANDKIND::FOREGROUND;
        item.fillsDisplay = isInLayer && control.flag("sizetodisplay");
        if (item.kind == ZVE_CONTROLKIND::GRAPH) {
            item.graph = std::make_unique<Graph>(object_, control, rows_, plan_.codes);
            item.fillsDisplay |= plan_.isOneGraph;
        }
        for (std::size_t i = 0; i < control.attributes.size(); ++i)
            if (const std::string& text = control.attributes[i].expression; !text.empty())
                if (auto made = evaluator(text)) item.changing_.push_back({i, std::move(made)});
        item.hasFixedPlace = std::ranges::all_of(
            kPlaces, [&](zve::PropertyId each) { return control.expression(each).empty(); });
        item.isStill = item.changing_.empty() && item.form_.visible && !item.grows && !item.slidesLeft &&
                       item.slidesUp == SlideUp::No;
        if (item.isStill) band.stillBottom = std::max<int>(band.stillBottom, item.form_.place.bottom);
        describeMoving(item, control, band.kind);
        if (!item.fillsDisplay) plan_.width = std::max(plan_.width, RightOf(item));
    }

    // Where few of its columns are left on a sheet, the letters of a heading may need more room than those.
    static bool hasRoomBehind(const Band& band, const Item& heading) {
        const RECT& own = heading.form_.place;
        return heading.headsColumns && std::ranges::none_of(band.items, [&](const Item& other) {
                   const RECT& place = other.form_.place;
                   return place.left > own.left && place.top < own.bottom && own.top < place.bottom;
               });
    }

    // Titles are often as wide as the whole layout once was. Only texts that reach farther than all else are
    // measured, and headings that go on on other sheets.
    void findPrintedWidth() {
        const Band& row = plan_.detail;
        if (row.hasLinesOnPaper && !row.gridLines.empty()) plan_.printedWidth = row.gridLines.back() + 1;
        std::vector<std::pair<const Band*, Item*>> texts;
        plan_.eachBand([&](Band& band) {
            for (Item& item : band.items)
                if (HasEmptyEnd(item))
                    texts.emplace_back(&band, &item);
                else if (!item.fillsDisplay)
                    plan_.countPrinted(band, item, RightOf(item));
        });
        std::erase_if(texts, [&](const auto& text) {
            return RightOf(*text.second) <= plan_.columnWidth && !hasRoomBehind(*text.first, *text.second);
        });
        if (texts.empty()) return;
        const Measuring dc;
        TextBreaker breaker(ScreenResolution().cy);
        for (const auto& [band, text] : texts)
            plan_.countPrinted(*band, *text,
                               text->usual().place.left + UsualLettersOf(*text, dc, breaker).end);
    }

    // Those of single columns may reach a little over the next one.
    void findTitles() {
        std::vector<int> middles;  // of what stands in a row
        for (const Item& item : plan_.detail.items)
            if (!item.stretches()) middles.push_back((item.form_.place.left + item.form_.place.right) / 2);
        std::ranges::sort(middles);
        const auto countBelow = [&](int left, int right) {
            return std::ranges::lower_bound(middles, right) - std::ranges::lower_bound(middles, left);
        };
        const Measuring dc;
        TextBreaker breaker(ScreenResolution().cy);
        plan_.eachBand([&](Band& band) {
            if (band.kind == ZVE_BANDKIND::DETAIL) return;
            for (Item& item : band.items) {
                const int left = item.form_.place.left;
                item.isTitle =
                    item.kind == ZVE_CONTROLKIND::TEXT && countBelow(left, left + item.shownWidth()) > 1;
                if (item.isTitle) item.letters = UsualLettersOf(item, dc, breaker);
            }
        });
    }

    // Rows within are kept by the name of their report, and not each has one of its own.
    void tellApart(Item& report) const {
        int before = 0;
        for (const zve::Element& each : object_.object.elements) {
            if (&each == &report.control()) break;
            before += each.section == zve::Section::REPORT && each.value("name") == report.name;
        }
        if (before) report.name += '#' + std::to_string(before + 1);
    }

    // A place that follows an expression is nobody's to choose.
    void describeMoving(Item& item, const ZVE_CONTROL& control, ZVE_BANDKIND band) {
        const bool isOfColumns = band == ZVE_BANDKIND::DETAIL || band == ZVE_BANDKIND::HEADER;
        const bool isFixed = item.fillsDisplay || (IsGrid(object_) && isOfColumns) ||
                             zve::processingOf(object_.object) == zve::Processing::Crosstab ||
                             !item.hasFixedPlace;
        item.canMove = !isFixed && control.flag("moveable");
        item.canResize = !isFixed && control.flag("resizeable");
        plan_.hasMovable |= item.canMove || item.canResize;
    }

    void describeColumn(Item& item, const ZVE_CONTROL& control) {
        const ZVE_COLUMNATTRS attributes = zveGetColumnAttrs(control);
        // A damaged object may name a column that its table hasn't got.
        item.column = object_.object.tableColumn(attributes.columnNumber) ? attributes.columnNumber : 0;
        if (item.column) item.type = typeOf(item.column);
        item.rowInDetail = std::max(attributes.rowInDetail, 1);
        item.tabSequence = attributes.tabSequence;
        item.editStyle = attributes.editStyle;
        item.showsPicture = attributes.bitmapName;
        const std::uint32_t style = attributes.editStyle;
        item.showsCodes = style & (kDropDownListStyle | kDropDownChildStyle) ||
                          (style & kEditStyle && style & zve::EDIT_CODE_TABLE) ||
                          (style & kEditMaskStyle && style & zve::MASK_CODE_TABLE);
        item.hidesText = style & kEditStyle && style & zve::EDIT_PASSWORD;
        if (style & kEditMaskStyle && !(style & zve::MASK_USES_FORMAT) && item.column)
            item.mask = zve::readEditMask(attributes.editFormat, zve::maskKindOf(item.type));
        if (style & kDropDownChildStyle)
            item.codes = &plan_.reportCodes[ListSourceOf(attributes)];
        else if (const auto codes = plan_.codes.find(item.column); codes != plan_.codes.end())
            item.codes = &codes->second;
    }

    zve::Type typeOf(int column) const {
        return zve::columnType(object_.object.tableColumn(column)->value("type")).type;
    }

    // Columns are also named as in the table, or by their numbers there.
    bool isSparseColumn(int number) const {
        const zve::Element* column = object_.object.tableColumn(number);
        return column && (isSparse(column->value("name")) || isSparse(std::to_string(number)));
    }

    bool isSparse(std::string_view name) const {
        if (name.empty()) return false;
        std::string_view names = zveGetSparseNames(&object_);
        while (!names.empty()) {
            const std::size_t end = std::min(names.find('\t'), names.size());
            if (zve::sameName(names.substr(0, end), name)) return true;
            names.remove_prefix(std::min(end + 1, names.size()));
        }
        return false;
    }

    Plan& plan_;
    const ZVE_OBJECT& object_;
    const zve::RowSource& rows_;
    const FormReader& reader_;
    zve::ObjectScope scope_;
};

void Plan::make(const ZVE_OBJECT& object, const zve::RowSource& rows) {
    headers.clear();
    groups.clear();
    for (Band* band : {&ground, &background, &detail, &summary, &footer, &foreground}) *band = {};
    fields.clear();
    columns.clear();
    groupKeys.clear();
    reportLevels.clear();
    innerSpans.clear();
    rowHeadingsWithin.clear();
    codes.clear();
    width = printedWidth = columnWidth = 0;
    rowHeadings = 0;
    breaksInside = false;
    hasMovable = false;
    hasPointers = false;
    folder = object.folder;
    reader_.emplace(object, attributes);
    PlanMaker(*this, object, rows, *reader_).make();
}

namespace {

template <class Tell>
void EachEvaluator(Plan& plan, const Tell& tell) {
    const auto tellAll = [&](auto& evaluators) {
        for (auto& [key, evaluator] : evaluators)
            if (evaluator) tell(*evaluator);
    };
    tellAll(plan.fields);
    tellAll(plan.columns);
    for (auto& evaluator : plan.groupKeys) tell(*evaluator);
    plan.eachBand([&](Band& band) {
        if (band.colorExpression) tell(*band.colorExpression);
        if (band.pointerExpression) tell(*band.pointerExpression);
        for (Item& item : band.items) item.eachExpression(tell);
    });
}

template <class Tell>
void EachGraph(Plan& plan, const Tell& tell) {
    plan.eachBand([&](Band& band) {
        for (Item& item : band.items)
            if (item.graph) tell(*item.graph);
    });
}

}  // namespace

void Plan::countPrinted(const Band& band, Item& item, int right) {
    using enum ZVE_BANDKIND;
    printedWidth = std::max(printedWidth, right);
    item.printedRight = std::max(item.printedRight, right);
    item.endsWithColumn = IsGroupsName(band, item);
    const bool isOnPage = band.isOnEachPage() || band.kind == BACKGROUND || band.kind == FOREGROUND;
    if (!isOnPage && !item.onlyInFirstColumn && !item.endsWithColumn)
        columnWidth = std::max(columnWidth, right);
}

bool Plan::breaksPages() const {
    return breaksInside ||
           std::ranges::any_of(groups, [](const Group& group) { return group.header.beginsPage; });
}

void Plan::rowsChanged() {
    EachEvaluator(*this, [](zve::Evaluator& evaluator) { evaluator.rowsChanged(); });
    EachGraph(*this, [](Graph& graph) { graph.rowsChanged(); });
}

void Plan::rowsAdded() {
    EachEvaluator(*this, [](zve::Evaluator& evaluator) { evaluator.rowsAdded(); });
    EachGraph(*this, [](Graph& graph) { graph.rowsAdded(); });
}

// The text beside a check box stands there all the time, but holds only when it is ticked.
std::span<const zve::Code> Plan::codesOf(int column) const {
    const auto item = std::ranges::find(detail.items, column, &Item::column);
    const Codes* known = item == detail.items.end() ? nullptr : item->codes;
    if (const auto found = codes.find(column); !known && found != codes.end()) known = &found->second;
    for (const auto& [source, list] : reportCodes)
        if (!known && source.column == column && !list.entries().empty()) known = &list;
    if (!known) return {};
    const std::span<const zve::Code> entries = known->entries();
    const bool isCheckBox = item != detail.items.end() && item->editStyle & kCheckBoxStyle;
    return isCheckBox ? entries.first(std::min<std::size_t>(entries.size(), 1)) : entries;
}

}  // namespace control
