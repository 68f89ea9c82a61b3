#include "painter/printing/definition.h"

#include <algorithm>

#include "engine/format/code_table.h"
#include "engine/iterator/edit_style.h"
#include "engine/iterator/tab_stop.h"
#include "painter/editing/suppressed.h"
#include "painter/object/borders.h"
#include "painter/parts/columns.h"
#include "painter/selection/selection.h"
#include "resources/resources.h"
#include "resources/texts.h"

namespace {

std::string Words(unsigned textId) {
    return LoadString(zvResources(), textId);
}
std::string OrNone(std::string_view text) {
    return text.empty() ? Words(texts::kPrintedNone) : std::string(text);
}
std::string Quoted(std::string_view text) {
    return '"' + std::string(text) + '"';
}
std::string QuotedOrNone(std::string_view text) {
    return text.empty() ? Words(texts::kPrintedNone) : Quoted(text);
}
std::string YesOrNo(bool answer) {
    return Words(answer ? texts::kPrintedYes : texts::kPrintedNo);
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
    const auto border = static_cast<std::size_t>(control.number("border"));
    return Words(PZV_BORDERS[border < std::size(PZV_BORDERS) ? border : 0].printedName);
}
std::string ActionOf(const PZV_CONTROL& button) {
    constexpr unsigned kMostActions = 20;
    constexpr Named kOutOfOrder[] = {{19, texts::kQuerySortAction}, {20, texts::kQueryClearAction}};
    const auto action = static_cast<unsigned>(button.number("action"));
    return NameOf(kOutOfOrder, action, texts::kUserDefinedAction + (action <= kMostActions ? action : 0));
}

class Definition {
  public:
    explicit Definition(const PZV_PAINTER& painter)
        : painter_(painter), table_(painter.object->table), showsEntry_(!painter.companionMode) {}

    std::string text() {
        addTable();
        if (painter_.style() == PZV_STYLE::RICHTEXT) {
            addRichText();
            return std::move(text_);
        }
        add(texts::kPrintedSparse, suppressed());
        addControls(PZV_KIND::COLUMN, &Definition::addColumn);
        addControls(PZV_KIND::COMPUTE, &Definition::addCompute);
        addControls(PZV_KIND::GRAPH, &Definition::addGraph);
        addControls(PZV_KIND::BUTTON, &Definition::addButton);
        return std::move(text_);
    }

  private:
    void addLine(const std::string& line) { text_ += line + '\n'; }
    void add(unsigned label, const std::string& value) { addLine(Words(label) + value); }
    void addBelow(unsigned label, const std::string& value) {
        addLine(Words(texts::kPrintedIndent) + Words(label) + value);
    }

    void addTable() {
        add(texts::kPrintedRetrieve,
            table_.dataSource == ZVE_DATASOURCE::EXTERNAL ? Words(texts::kPrintedScript) : table_.retrieve);
        std::string arguments, sort;
        for (const PZV_ARGLIST::Entry& argument : table_.arguments.entries) arguments += argument.name + ' ';
        for (const ZVE_SORTKEY& key : table_.sort)
            sort += key.expression + ' ' +
                    Words(key.descending ? texts::kPrintedDescending : texts::kPrintedAscending) + ' ';
        add(texts::kPrintedArguments, OrNone(arguments));
        if (showsEntry_)
            add(texts::kPrintedUpdateTable,
                table_.updateTable.empty() ? Words(texts::kPrintedNotAllowed) : table_.updateTable);
        add(texts::kPrintedFilter, OrNone(table_.filter));
        add(texts::kPrintedSort, OrNone(sort));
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
        addBelow(texts::kPrintedUpdateable, YesOrNo(column.update));
        addBelow(texts::kPrintedKey, YesOrNo(column.key));
    }
    void addValidation(const PZV_TABLECOLUMN& column) {
        addBelow(texts::kPrintedValidation, OrNone(column.validation));
        addBelow(texts::kPrintedValidationMessage, OrNone(column.validationMessage));
    }

    void addColumn(const PZV_CONTROL& control) {
        const PZV_TABLECOLUMN* known = pzvTableColumnOf(painter_, control);
        const PZV_TABLECOLUMN column = known ? *known : PZV_TABLECOLUMN();
        add(texts::kPrintedColumn, OrNone(control.name));
        if (showsEntry_) addUpdate(column);
        addBelow(texts::kPrintedFormat, QuotedOrNone(control.value("format")));
        addBelow(texts::kPrintedBorder, BorderOf(control));
        if (showsEntry_) {
            const int place = control.number("tabsequence");
            addValidation(column);
            addBelow(texts::kPrintedTabSequence, std::to_string(place == kNoTabStop ? 0 : place));
            addBelow(texts::kPrintedInitialValue, QuotedOrNone(column.initial));
        }
        addEditStyle(control, column.values);
    }

    void addEditStyle(const PZV_CONTROL& control, const std::string& values) {
        constexpr Named kStyles[] = {
            {kEditStyle, texts::kEditStyle},         {kDropDownListStyle, texts::kDropDownListStyle},
            {kCheckBoxStyle, texts::kCheckBoxStyle}, {kRadioButtonsStyle, texts::kRadioButtonsStyle},
            {kEditMaskStyle, texts::kEditMaskStyle}, {kDropDownChildStyle, texts::kDropDownZevoformStyle}};
        const ZVE_COLUMNATTRS attributes = zveGetColumnAttrs(*control.source);
        const std::uint32_t style = zve::editStyleOf(*control.source);
        addBelow(texts::kPrintedEditStyle, NameOf(kStyles, style, texts::kPrintedNone));
        if (style == kDropDownChildStyle) {
            addBelow(texts::kPrintedChildName, ' ' + std::string(attributes.childObjectName));
            addBelow(texts::kPrintedDataColumn, ' ' + std::string(attributes.dataColumn));
            addBelow(texts::kPrintedDisplayColumn, ' ' + std::string(attributes.displayColumn));
        }
        const bool isLimited =
            style == kEditStyle ||
            ((style == kDropDownChildStyle || style == kDropDownListStyle) && attributes.limit > 0);
        if (showsEntry_ && isLimited) addBelow(texts::kPrintedEditLimit, std::to_string(attributes.limit));
        const std::vector<zve::Code> codes =
            zve::parseCodeTable(values.empty() ? zve::checkBoxValues(*control.source) : values);
        style == kCheckBoxStyle ? addMarks(codes) : addCodes(codes);
    }

    void addCodes(const std::vector<zve::Code>& codes) {
        if (!codes.empty()) addBelow(texts::kPrintedCodedValues, {});
        for (const auto& [display, data, hasData] : codes)
            addLine(Words(texts::kPrintedIndent) + Words(texts::kPrintedIndent) + Quoted(display) +
                    (hasData ? Words(texts::kPrintedTo) + Quoted(data) : ""));
    }

    // The first one has the box's text, too.
    void addMarks(const std::vector<zve::Code>& codes) {
        constexpr unsigned kMarks[] = {texts::kPrintedOnValue, texts::kPrintedOffValue,
                                       texts::kPrintedOtherValue};
        const std::string indent = Words(texts::kPrintedIndent) + Words(texts::kPrintedIndent);
        if (!codes.empty()) addLine(indent + Words(texts::kPrintedText) + Quoted(codes.front().display));
        for (std::size_t i = 0; i < codes.size(); ++i)
            addLine(indent + Words(kMarks[std::min(i, std::size(kMarks) - 1)]) + Words(texts::kPrintedTo) +
                    Quoted(codes[i].stored()));
    }

    void addCompute(const PZV_CONTROL& control) {
        add(texts::kPrintedCompute, std::string(control.value("expression")));
        addBelow(texts::kPrintedFormat, QuotedOrNone(control.value("format")));
        addBelow(texts::kPrintedBorder, BorderOf(control));
    }

    void addGraph(const PZV_CONTROL& control) {
        add(texts::kPrintedGraph, control.name);
        addBelow(texts::kPrintedSeries, std::string(control.value("series")));
        addBelow(texts::kPrintedCategory, std::string(control.value("category")));
        addBelow(texts::kPrintedValues, std::string(control.value("values")));
    }

    void addButton(const PZV_CONTROL& control) {
        add(texts::kPrintedButton, control.name);
        addBelow(texts::kPrintedAction, ActionOf(control));
        addBelow(texts::kPrintedPictureFile, OrNone(control.value("filename")));
    }

    // Its fields stand in the text, which the layout doesn't show.
    void addRichText() {
        const ZVE_RICHTEXTSETTINGS richText = zveGetRichTextSettings(painter_.object->source.get());
        for (const ZVE_RICHTEXTFIELD& field : richText.columns) {
            add(texts::kPrintedColumn, field.name);
            const auto column = std::ranges::find(table_.columns, field.name, &PZV_TABLECOLUMN::name);
            if (column == table_.columns.end()) continue;
            addUpdate(*column);
            addValidation(*column);
            addBelow(texts::kPrintedInitialValue, QuotedOrNone(column->initial));
        }
        for (const ZVE_RICHTEXTFIELD& field : richText.computes)
            add(texts::kPrintedCompute, field.expression);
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
