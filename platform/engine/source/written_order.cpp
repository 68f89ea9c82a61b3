// The order in which sections say their attributes, and those that they never leave out.
#include "engine/source/written_order.h"

#include <algorithm>

#include "engine/iterator/edit_style.h"
#include "engine/property/table.h"

namespace zve {
namespace {

// Keys as they follow each other, with "!" behind those that are always written, and their value where it
// isn't the property table's. "font." stands for all that begin so, in the order of that table; of an edit
// style only those count that the column has.
#define BOX "x! y! height! width! "
#define HTML "html.link html.linktarget html.linkargs html.valueishtml! html.appendedhtml "
#define COMMON "name tag pointer visible! resizeable moveable sizetodisplay hidesnaked slideleft slideup "
#define FONT                                                                                   \
    "font.face! font.height! font.weight! font.family! font.pitch! font.charset! font.italic " \
    "font.underline font.strikethrough font.escapement font. "
#define BACKGROUND_KEYS "background.mode! background.color! "
#define PEN "pen.style! pen.width! pen.color! "
#define SHAPE BOX COMMON "brush.hatch! brush.color! " PEN BACKGROUND_KEYS
#define EDIT_STYLES                                                                                       \
    "edit.name edit.limit! edit.case! edit.format edit.focusrectangle edit.autoselect! edit.password "    \
    "edit.required edit.nilisnull edit.autohscroll edit.autovscroll edit.hscrollbar edit.imemode! edit. " \
    "ddlb.limit! ddlb.sorted ddlb.allowedit! ddlb.case! ddlb. ddlb.imemode! "                             \
    "checkbox.text! checkbox.on! checkbox.off! checkbox.other checkbox.lefttext checkbox.scale! "         \
    "checkbox.threed! checkbox. ddzv.name! ddzv.displaycolumn! ddzv.datacolumn! ddzv.percentwidth! "      \
    "ddzv.lines! ddzv.limit! ddzv.allowedit! ddzv.useasborder! ddzv.case! ddzv.required ddzv.nilisnull "  \
    "ddzv.autohscroll ddzv.imemode! ddzv. radiobuttons.columns! radiobuttons.lefttext "                   \
    "radiobuttons.scale! radiobuttons.threed! editmask.required editmask.autoskip editmask.useformat "    \
    "editmask.readonly editmask.codetable editmask.spin editmask.mask! editmask.imemode! editmask. "

struct Order {
    Section section;
    std::string_view keys;
};
constexpr Order ORDERS[] = {
    {Section::OBJECT,
     "units! timer_interval! color!1073741824 processing! HTMLZV! print.printername! print.documentname! "
     "print.orientation! print.margin.left! print.margin.right! print.margin.top! print.margin.bottom! "
     "print.paper.source! print.paper.size! print.canusedefaultprinter! print.prompt! print.buttons! "
     "print.preview.buttons! print.cliptext! print.overrideprintjob! print.collate! hidegrayline! "
     "print.columns print.columns.width label. crosstab.dynamic rows_per_detail row.resize pointer "
     "ole.client.class ole.client.name grid.lines grid.columnmove selected.mouse richtext. "},
    {Section::HEADER, "height! color!536870912 pointer text "},
    {Section::DETAIL, "height! color!536870912 pointer text height.autosize "},
    {Section::SUMMARY, "height! color!536870912 pointer "},
    {Section::FOOTER, "height! color!536870912 pointer text "},
    {Section::TABLE,
     "update.method.type update.method update.method.arguments insert.method.type insert.method "
     "insert.method.arguments delete.method.type delete.method delete.method.arguments column crosstabdata "
     "retrieve "
     "procedure unbound language update updatewhere updatekeyinplace retrieve.asneeded data.storage filter "
     "arguments sort "},
    {Section::TABLE_COLUMN,
     "type compute update updatewhereclause! key identity name dbname initial values validation "
     "validationmsg criteria.dialog "},
    {Section::GROUP,
     "level! header.height! trailer.height! by! newpage resetpagecount header.color! header.pointer "
     "trailer.color! trailer.pointer sort "},
    {Section::TEXT,
     "band! alignment! text border! color! " BOX HTML COMMON FONT BACKGROUND_KEYS "height.autosize "},
    {Section::BUTTON,
     "band! text! filename defaultpicture suppresseventprocessing enabled! action! border! color! " BOX
     "vtextalign! htextalign! " COMMON FONT BACKGROUND_KEYS},
    {Section::GROUPBOX,
     "band! text! border! color! " BOX COMMON FONT BACKGROUND_KEYS "height.autosize righttoleft "},
    {Section::COMPUTE, "band! alignment! expression! border! color! " BOX
                       "format " HTML COMMON FONT BACKGROUND_KEYS "height.autosize crosstab.repeat "},
    {Section::COLUMN,
     "band! id! alignment! tabsequence! border! color! " BOX "format " HTML "protect row_in_detail " COMMON
     "height.autosize bitmapname accelerator righttoleft " EDIT_STYLES
     "criteria.required criteria.override_edit crosstab.repeat " FONT BACKGROUND_KEYS},
    {Section::BITMAP, "band! filename! " BOX "border! html. invert " COMMON},
    {Section::RECTANGLE, "band! " SHAPE},
    {Section::ELLIPSE, "band! " SHAPE},
    {Section::ROUNDRECTANGLE, "band! ellipseheight! ellipsewidth! " SHAPE},
    {Section::LINE, "band! x1! y1! x2! y2! " COMMON PEN BACKGROUND_KEYS},
    {Section::REPORT, "band! dataobject! " BOX
                      "border! height.autosize criteria! nest_arguments newpage trail_footer! " COMMON},
    {Section::OLE,
     "band! " BOX
     "border! groupby target clientname range! binaryindex type smi_retrieve smi_thematic_domain "
     "smi_geo_domain activation! linkupdateoptions! contentsallowed! displaytype! " COMMON},
    {Section::TABLEBLOB,
     "band! table! keyclause! template! id! " BOX "border! oleclass! clientname! " COMMON},
    {Section::GRAPH,
     "band! height! width! graphtype! perspective! rotation! color! backcolor! shadecolor! range! border! "
     "overlappercent! spacing! elevation! depth! x! y! " COMMON
     "series category values title title.dispattr. legend legend.dispattr. pie.dispattr. series. series.sort "
     "category. category.sort values. "},
    {Section::CROSSTAB, "band! crosstabonly columns! rows! values! sourcenames! "},
    {Section::HTMLTABLE, "border! cellpadding cellspacing generatecss nowrap width stylesheet "},
    {Section::HTMLGEN,
     "clientevents! clientvalidation! clientcomputedfields! clientformatting! clientscriptable! "
     "generatejavascript! pagesize selflink selflinkargs encodeselflinkargs! objectname browser htmlversion "
     "commonjsfile datejsfile numberjsfile stringjsfile userjsfile resourcebase netscapelayers! "
     "tabindexbase "},
    {Section::EXPORT_XML, "usetemplate headgroups includewhitespace metadatatype savemetadata "},
    {Section::TEMPLATE, "comment encoding internalsubset name publicid systemid xml options "},
    {Section::IMPORT_XML, "usetemplate trace tracefile "},
    {Section::EXPORT_PDF, "method distill.custompostscript xslfop.print "},
};

#undef BOX
#undef HTML
#undef COMMON
#undef FONT
#undef BACKGROUND_KEYS
#undef PEN
#undef SHAPE
#undef EDIT_STYLES

std::string_view orderOf(Section section) {
    const auto* found = std::ranges::find(ORDERS, section, &Order::section);
    return found == std::end(ORDERS) ? std::string_view() : found->keys;
}

struct Key {
    std::string_view name;
    bool isAlways;
    std::string_view usual;
};
Key takeKey(std::string_view& keys) {
    const std::string_view key = keys.substr(0, keys.find(' '));
    keys.remove_prefix(key.size() + 1);
    const std::size_t mark = std::min(key.find('!'), key.size());
    const bool isAlways = mark < key.size();
    return {key.substr(0, mark), isAlways, key.substr(mark + isAlways)};
}

// Unknown attributes and those without a place of their own stand behind all others.
using Rank = std::pair<std::size_t, std::uint16_t>;
Rank rankOf(PropertyId property, std::string_view keys) {
    Rank rank{keys.size(), property.row};
    if (!property.known()) return rank;
    const std::string_view name = nameOf(property);
    for (std::string_view rest = keys; !rest.empty();) {
        const std::size_t place = keys.size() - rest.size();
        const Key key = takeKey(rest);
        if (key.name == name) return {place, property.row};
        if (key.name.ends_with('.') && name.starts_with(key.name)) rank.first = place;
    }
    return rank;
}

bool hasEditStyle(const Element& element, std::uint32_t style) {
    return std::ranges::any_of(element.attributes, [style](const Attribute& attribute) {
        return editStyleOf(attribute.property) == style;
    });
}

}  // namespace

Attribute& addAttribute(Element& element, PropertyId property) {
    const std::string_view keys = orderOf(element.section);
    const Rank rank = rankOf(property, keys);
    std::size_t place = element.attributes.size();
    while (place > 0 && rankOf(element.attributes[place - 1].property, keys) > rank) --place;
    const bool isBeforeChildren = rank < rankOf("column", keys);
    for (Element& child : element.children) child.place += child.place + isBeforeChildren > place;
    Attribute& added = *element.attributes.emplace(element.attributes.begin() + std::ptrdiff_t(place));
    added.property = property;
    return added;
}

void addUsualAttributes(Element& element) {
    for (std::string_view rest = orderOf(element.section); !rest.empty();) {
        const Key key = takeKey(rest);
        const PropertyId property = key.isAlways ? findProperty(key.name) : PropertyId();
        if (!property.known() || element.has(property)) continue;
        const std::uint32_t style = element.section == Section::COLUMN ? editStyleOf(property) : 0;
        if (style && !hasEditStyle(element, style)) continue;
        const std::string_view usual = key.usual.empty() ? element.value(property) : key.usual;
        const ValueKind kind = propertyRow(property, element.section)->kind;
        const bool needsValue = kind == ValueKind::WORD || kind == ValueKind::LIST;
        if (!usual.empty() || !needsValue) element.set(property, std::string(usual));
    }
}

}  // namespace zve
