#include "painter/printing/definition.h"

#include <algorithm>

#include "engine/format/code_table.h"
#include "engine/iterator/edit_style.h"
#include "painter/editing/suppressed.h"
#include "painter/parts/columns.h"
#include "painter/selection/selection.h"
#include "resources/resources.h"

namespace {

// Texts of the resources.
enum Label : unsigned {
    kChildDisplayColumn = 3730,
    kChildDataColumn = 3731,
    kChildName = 3732,
    kGraph = 3738,
    kSeries = 3739,
    kCategory = 3740,
    kValues = 3741,
    kRetrieve = 3793,
    kScript = 3794,
    kUpdateTable = 3795,
    kNotAllowed = 3796,
    kYes = 3798,
    kNo = 3799,
    kFilter = 3800,
    kSort = 3801,
    kArguments = 3802,
    kNone = 3803,
    kAscending = 3804,
    kDescending = 3805,
    kColumn = 3806,
    kFormat = 3807,
    kValidation = 3808,
    kCodedValues = 3809,
    kInitialValue = 3811,
    kEditStyleIs = 3812,
    kEditLimit = 3817,
    kIndent = 3818,
    kBorderStyle = 3819,
    kTabSequence = 3823,
    kOnValue = 3825,
    kOffValue = 3826,
    kOtherValue = 3827,
    kTo = 3828,
    kUpdateable = 3829,
    kKey = 3830,
    kCheckBoxText = 3831,
    kCompute = 3832,
    kValidationMessage = 3837,
    kSparse = 3838,
    kButton = 4030,
    kPictureFile = 4031,
    kAction = 4032,
};

std::string Words(unsigned textId) {
    return LoadString(zvResources(), textId);
}
std::string OrNone(std::string_view text) {
    return text.empty() ? Words(kNone) : std::string(text);
}
std::string Quoted(std::string_view text) {
    return '"' + std::string(text) + '"';
}
std::string QuotedOrNone(std::string_view text) {
    return text.empty() ? Words(kNone) : Quoted(text);
}
std::string YesOrNo(bool answer) {
    return Words(answer ? kYes : kNo);
}

struct Named {
    unsigned code;
    unsigned textId;
};
std::string NameOf(std::span<const Named> names, unsigned code, unsigned otherwise) {
    const auto found = std::ranges::find(names, code, &Named::code);
    return Words(found == names.end() ? otherwise : found->textId);
}

std::string BorderOf(const PZV_CONTROL& control) {
    constexpr Named kBorders[] = {{1, 3820}, {2, 3821}, {3, 3735}, {4, 3822}, {5, 3736}, {6, 3737}};
    return NameOf(kBorders, static_cast<unsigned>(control.number("border")), kNone);
}
std::string ActionOf(const PZV_CONTROL& button) {
    constexpr unsigned kUserDefined = 4001, kMostActions = 20;
    constexpr Named kOutOfOrder[] = {{19, 4021}, {20, 4020}};
    const auto action = static_cast<unsigned>(button.number("action"));
    return NameOf(kOutOfOrder, action, action <= kMostActions ? kUserDefined + action : kUserDefined);
}

class Definition {
  public:
    explicit Definition(const PZV_PAINTER& painter)
        : painter_(painter), table_(painter.object->table), showsEntry_(!painter.companionMode) {}

    std::string text() {
        addTable();
        if (painter_.style() == PZV_STYLE::RICHTEXT) {
            addLetter();
            return std::move(text_);
        }
        add(kSparse, suppressed());
        addControls(PZV_KIND::COLUMN, &Definition::addColumn);
        addControls(PZV_KIND::COMPUTE, &Definition::addCompute);
        addControls(PZV_KIND::GRAPH, &Definition::addGraph);
        addControls(PZV_KIND::BUTTON, &Definition::addButton);
        return std::move(text_);
    }

  private:
    void addLine(const std::string& line) { text_ += line + '\n'; }
    void add(Label label, const std::string& value) { addLine(Words(label) + value); }
    void addBelow(Label label, const std::string& value) { addLine(Words(kIndent) + Words(label) + value); }

    void addTable() {
        add(kRetrieve, table_.dataSource == ZVE_DATASOURCE::EXTERNAL ? Words(kScript) : table_.retrieve);
        std::string arguments, sort;
        for (const PZV_ARGLIST::Entry& argument : table_.arguments.entries) arguments += argument.name + ' ';
        for (const ZVE_SORTKEY& key : table_.sort)
            sort += key.expression + ' ' + Words(key.descending ? kDescending : kAscending) + ' ';
        add(kArguments, OrNone(arguments));
        if (showsEntry_)
            add(kUpdateTable, table_.updateTable.empty() ? Words(kNotAllowed) : table_.updateTable);
        add(kFilter, OrNone(table_.filter));
        add(kSort, OrNone(sort));
    }

    std::string suppressed() const {
        std::string names;
        for (const std::string& name :
             pzvSuppressedNames(painter_, zveGetSparseNames(painter_.object->source.get())))
            names += (names.empty() ? "" : ", ") + name;
        return OrNone(names);
    }

    void addControls(PZV_KIND kind, void (Definition::*addOne)(const PZV_CONTROL& control)) {
        for (const HGOB gob : pzvTopLevelGobs(painter_))
            if (const PZV_CONTROL* control = pzvControlOf(painter_, gob); control && control->kind == kind)
                (this->*addOne)(*control);
    }

    void addUpdate(const PZV_TABLECOLUMN& column) {
        if (table_.updateTable.empty() || column.dbName.empty()) return;
        addBelow(kUpdateable, YesOrNo(column.update));
        addBelow(kKey, YesOrNo(column.key));
    }
    void addValidation(const PZV_TABLECOLUMN& column) {
        addBelow(kValidation, OrNone(column.validation));
        addBelow(kValidationMessage, OrNone(column.validationMessage));
    }

    void addColumn(const PZV_CONTROL& control) {
        const PZV_TABLECOLUMN* known = pzvTableColumnOf(painter_, control);
        const PZV_TABLECOLUMN column = known ? *known : PZV_TABLECOLUMN();
        add(kColumn, OrNone(control.name));
        if (showsEntry_) addUpdate(column);
        addBelow(kFormat, QuotedOrNone(control.value("format")));
        addBelow(kBorderStyle, BorderOf(control));
        if (showsEntry_) {
            const int place = control.number("tabsequence");
            addValidation(column);
            addBelow(kTabSequence, std::to_string(place == PZV_NOTABSTOP ? 0 : place));
            addBelow(kInitialValue, QuotedOrNone(column.initial));
        }
        addEditStyle(control, column.values);
    }

    void addEditStyle(const PZV_CONTROL& control, const std::string& values) {
        constexpr Named kStyles[] = {{kEditStyle, 3813},     {kDropDownListStyle, 3814},
                                     {kCheckBoxStyle, 3816}, {kRadioButtonsStyle, 3815},
                                     {kEditMaskStyle, 3734}, {kDropDownChildStyle, 3733}};
        const ZVE_COLUMNATTRS attributes = zveGetColumnAttrs(*control.source);
        const std::uint32_t style = zve::editStyleOf(*control.source);
        addBelow(kEditStyleIs, NameOf(kStyles, style, kNone));
        if (style == kDropDownChildStyle) {
            addBelow(kChildName, ' ' + std::string(attributes.childObjectName));
            addBelow(kChildDataColumn, ' ' + std::string(attributes.dataColumn));
            addBelow(kChildDisplayColumn, ' ' + std::string(attributes.displayColumn));
        }
        const bool isLimited =
            style == kEditStyle ||
            ((style == kDropDownChildStyle || style == kDropDownListStyle) && attributes.limit > 0);
        if (showsEntry_ && isLimited) addBelow(kEditLimit, std::to_string(attributes.limit));
        const std::vector<zve::Code> codes =
            zve::parseCodeTable(values.empty() ? zve::checkBoxValues(*control.source) : values);
        style == kCheckBoxStyle ? addMarks(codes) : addCodes(codes);
    }

    void addCodes(const std::vector<zve::Code>& codes) {
        if (!codes.empty()) addBelow(kCodedValues, {});
        for (const auto& [display, data, hasData] : codes)
            addLine(Words(kIndent) + Words(kIndent) + Quoted(display) +
                    (hasData ? Words(kTo) + Quoted(data) : ""));
    }

    // The first one has the box's text, too.
    void addMarks(const std::vector<zve::Code>& codes) {
        constexpr Label kMarks[] = {kOnValue, kOffValue, kOtherValue};
        const std::string indent = Words(kIndent) + Words(kIndent);
        if (!codes.empty()) addLine(indent + Words(kCheckBoxText) + Quoted(codes.front().display));
        for (std::size_t i = 0; i < codes.size(); ++i)
            addLine(indent + Words(kMarks[std::min(i, std::size(kMarks) - 1)]) + Words(kTo) +
                    Quoted(codes[i].hasData ? codes[i].data : codes[i].display));
    }

    void addCompute(const PZV_CONTROL& control) {
        add(kCompute, std::string(control.value("expression")));
        addBelow(kFormat, QuotedOrNone(control.value("format")));
        addBelow(kBorderStyle, BorderOf(control));
    }

    void addGraph(const PZV_CONTROL& control) {
        add(kGraph, control.name);
        addBelow(kSeries, std::string(control.value("series")));
        addBelow(kCategory, std::string(control.value("category")));
        addBelow(kValues, std::string(control.value("values")));
    }

    void addButton(const PZV_CONTROL& control) {
        add(kButton, control.name);
        addBelow(kAction, ActionOf(control));
        addBelow(kPictureFile, OrNone(control.value("filename")));
    }

    // Its fields stand in the text, which the layout doesn't show.
    void addLetter() {
        const ZVE_RICHTEXTSETTINGS letter = zveGetRichTextSettings(painter_.object->source.get());
        for (const ZVE_RICHTEXTFIELD& field : letter.columns) {
            add(kColumn, field.name);
            const auto column = std::ranges::find(table_.columns, field.name, &PZV_TABLECOLUMN::name);
            if (column == table_.columns.end()) continue;
            addUpdate(*column);
            addValidation(*column);
            addBelow(kInitialValue, QuotedOrNone(column->initial));
        }
        for (const ZVE_RICHTEXTFIELD& field : letter.computes) add(kCompute, field.expression);
    }

    const PZV_PAINTER& painter_;
    const PZV_TABLEDEF& table_;
    bool showsEntry_;  // reports are only read: what concerns typing and saving is left out
    std::string text_;
};

}  // namespace

std::string pzvBuildDefinitionText(const PZV_PAINTER& painter) {
    return Definition(painter).text();
}
