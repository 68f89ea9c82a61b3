#include "control/output/html.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <span>
#include <sstream>

#include "control/held_object.h"
#include "control/layout/measuring.h"
#include "control/output/html_grid.h"
#include "control/output/html_markup.h"
#include "control/output/links.h"
#include "control/output/page_script.h"
#include "control/output/svg.h"
#include "control/richtext/rich_text.h"
#include "engine/access/scope.h"
#include "runtime/drawing/page_picture.h"
#include "win32/text_marks.h"

namespace control {
namespace {

std::string attribute(std::string_view name, const ZVE_ATTR& value) {
    return value.value.empty() ? std::string()
                               : " " + std::string(name) + "=\"" + EscapedMarkup(value.value) + '"';
}

bool IsCheckBox(const Placed& placed) {
    return placed.item->codes && placed.item->editStyle & kCheckBoxStyle;
}

bool Shows(const Placed& placed) {
    const looks::Look& look = placed.look;
    return placed.item && (!look.text.empty() || !look.pictureFile.empty() || look.chosen >= 0 ||
                           IsCheckBox(placed) || placed.graph || placed.item->control().embedded);
}

// An empty value has a cell of its own, unless others took its place or stand in the same one. Only a column
// that takes room has a line where nothing else stands.
bool KeepsCell(const Placed& empty, std::span<const Placed> band) {
    const auto isColumn = [](const Placed& one) { return one.item->kind == ZVE_CONTROLKIND::COLUMN; };
    const auto isValue = [&](const Placed& one) {
        return isColumn(one) || one.item->kind == ZVE_CONTROLKIND::COMPUTE;
    };
    if (!isValue(empty)) return false;
    const RECT place = empty.entry();
    const auto isInLine = [&](const Placed& other) {
        return Shows(other) && 2 * std::abs(other.rect.top - place.top) < place.bottom - place.top;
    };
    const auto hasTheCell = [&](const Placed& other) {
        const RECT its = other.entry();
        return its.left == place.left && its.top < place.bottom && place.top < its.bottom &&
               (Shows(other) || (&other < &empty && isValue(other)));
    };
    const bool hasLine = isColumn(empty) && empty.rect.top < empty.rect.bottom;
    return (hasLine || std::ranges::any_of(band, isInLine)) && std::ranges::none_of(band, hasTheCell);
}

// The page may be in any folder. What isn't here is an address already.
std::string AddressOf(const std::string& picture) {
    std::error_code error;
    if (!std::filesystem::exists(picture, error)) return EscapedMarkup(picture);
    std::string address;
    for (const std::filesystem::path& part : std::filesystem::absolute(picture, error).relative_path())
        address += '/' + EscapedUrl(part.string());
    return address;
}

std::string FontStyle(const looks::FontLook& font) {
    std::string style = "font-family:" + EscapedMarkup(font.face) + ",sans-serif;";
    const std::int64_t halfPoints = std::int64_t{-2} * font.height / font.perPoint;
    if (halfPoints > 0)
        style += "font-size:" + std::to_string(halfPoints / 2) + (halfPoints % 2 ? ".5pt;" : "pt;");
    if (font.weight >= 600) style += "font-weight:bold;";
    if (font.italic) style += "font-style:italic;";
    if (font.underline || font.strikeOut)
        style += std::string("text-decoration:") + (font.underline ? "underline" : "") +
                 (font.strikeOut ? " line-through;" : ";");
    return style;
}

std::string BorderStyle(int border) {
    constexpr std::pair<int, std::string_view> kStyles[] = {
        {looks::kShadowBox, "border:1px solid black;box-shadow:3px 3px gray;"},
        {looks::kBox, "border:1px solid black;"},
        {looks::kResizeBorder, "border:4px outset silver;"},
        {looks::kUnderline, "border-bottom:1px solid black;"},
        {looks::kLowered, "border:1px solid gray;border-radius:4px;"},
        {looks::kRaised, "border:2px outset silver;"},
    };
    const auto found = std::ranges::find(kStyles, border, &std::pair<int, std::string_view>::first);
    return found == std::end(kStyles) ? std::string() : std::string(found->second);
}

std::string StyleOf(const looks::Look& look) {
    std::string style = look.textFlags & DT_RIGHT    ? "text-align:right;"
                        : look.textFlags & DT_CENTER ? "text-align:center;"
                                                     : "";
    if (look.font) style += "color:" + MarkupColor(look.textColor) + ';' + FontStyle(look.font->font);
    if (look.background && looks::IsOpaque(*look.background))
        style += "background:" + MarkupColor(look.background->background.color) + ';';
    return style;
}

class HtmlTable {
  public:
    HtmlTable(std::string& out, Report& report, const ZVE_HTMLSETTINGS& settings, PageScript& script, HDC dc,
              const GoesOn& goesOn)
        : out_(out),
          report_(report),
          settings_(settings),
          script_(script),
          links_(report),
          dc_(dc),
          goesOn_(goesOn),
          noWrap_(zve::flagIn(settings.noWrap.value)),
          buttons_(zveGetObjectSettings(report.object.get()).print.buttons) {
        addEdges(report, 0);
        std::ranges::sort(edges_);
        edges_.erase(std::unique(edges_.begin(), edges_.end()), edges_.end());
    }

    // False: the work was ended.
    bool write() {
        put("<table", (script_.isWanted() ? " id=\"" + EscapedMarkup(script_.name()) + '"' : ""),
            attribute("border", settings_.border), attribute("cellpadding", settings_.cellPadding),
            attribute("cellspacing", settings_.cellSpacing), attribute("width", settings_.width), ">\n");
        if (report_.plan.isOneGraph) writeBand(report_.plan.background, 1);
        for (Band& header : report_.plan.headers) writeBand(header, 1);
        for (long slot = 0; slot < report_.placement.heights().count(); ++slot) {
            writePlaced([&](std::vector<Placed>& placed) {
                report_.placement.place(dc_, slot, 0, placed, slot == 0);
            });
            const long count = report_.rows->count();
            if (!goesOn_(std::min(report_.placement.firstRow(slot), count), count)) return false;
        }
        if (!report_.plan.isOneGraph)
            for (Band* layer : {&report_.plan.background, &report_.plan.foreground}) writeObjects(*layer);
        writeBand(report_.plan.footer, 1);
        put("</table>\n");
        return true;
    }

    // An object that stands in another one has no page of its own.
    void write(std::vector<Placed> placed) {
        put("<table cellpadding=\"0\" cellspacing=\"0\">\n");
        writeBands(std::move(placed));
        put("</table>\n");
    }

  private:
    template <class... Texts>
    void put(const Texts&... texts) {
        ((out_ += texts), ...);
    }

    template <class Place>
    void writePlaced(const Place& place) {
        std::vector<Placed> placed;
        place(placed);
        writeBands(std::move(placed));
    }

    void writeBand(Band& band, long row) {
        writePlaced(
            [&](std::vector<Placed>& placed) { report_.placement.placeBand(dc_, band, row, 0, placed); });
    }

    // On paper they stand over the bands; a table has room for them behind its rows.
    void writeObjects(Band& layer) {
        writePlaced([&](std::vector<Placed>& placed) {
            report_.placement.placeBand(dc_, layer, 1, 0, placed);
            std::erase_if(placed, [](const Placed& one) {
                return one.item && !one.graph && !one.item->control().embedded;
            });
            if (placed.size() == 1) placed.clear();  // only its ground
        });
    }

    // Cells begin where any control begins, so that what stands in line on paper does so here.
    void addEdges(Report& report, int left) {
        std::map<std::string, int> reports;
        report.plan.eachBand([&](Band& band) {
            for (Item& item : band.items) {
                edges_.push_back(left + item.in(1).place.left);
                if (item.kind == ZVE_CONTROLKIND::REPORT) reports[item.name] = edges_.back();
            }
        });
        // All rows have the same report there.
        report.eachNested([&](long row, const std::string& control, const Report&) {
            if (const auto found = reports.extract(control))
                addEdges(*report.nestedIn(row, control), found.mapped());
        });
    }

    // Buttons are there when a page's scripts hear of them, or when paper shows them too.
    bool isOnPage(const Placed& one, std::span<const Placed> band) {
        if (one.item->kind == ZVE_CONTROLKIND::BUTTON && !buttons_ && !script_.hearsClicks()) return false;
        return Shows(one) || script_.needs(one) || KeepsCell(one, band);
    }

    // Each band begins with its ground, and each line of a letter, too.
    void writeBands(std::vector<Placed> placed) {
        const bool isLetter = report_.richText != nullptr;
        for (auto begin = placed.begin(); begin != placed.end();) {
            const auto end = std::find_if(begin + 1, placed.end(), [&](const Placed& one) {
                return !one.item && !(isLetter && one.isWithin);
            });
            isLetter ? writeLetter({begin, end}) : writeControls({begin, end});
            begin = end;
        }
    }

    void writeControls(std::span<const Placed> placed) {
        const std::span band = placed.subspan(1);
        std::vector<const Placed*> controls;
        for (const Placed& one : band)
            if (isOnPage(one, band)) controls.push_back(&one);
        for (const HtmlLine& line : ArrangeInTable(std::move(controls), edges_)) {
            beginRow(placed.front());
            for (const HtmlCell& cell : line) writeCell(cell);
            put("</tr>\n");
        }
    }

    void beginRow(const Placed& ground) {
        const DWORD color = ground.look.textColor;
        put(color & COLORNUMBER_TRANSPARENT ? "<tr>"
                                            : "<tr style=\"background:" + MarkupColor(color) + "\">");
    }

    // One cell, in which everything stands as on paper, whatever fonts the reader has.
    void writeLetter(std::span<const Placed> placed) {
        if (std::ranges::none_of(placed, Shows)) return;
        beginRow(placed.front());
        put("<td><div style=\"white-space:pre;font-size:0;", pixels("width", report_.richText->width()),
            "\">\n");
        int top = placed.front().rect.top;
        for (auto line = placed.begin(); line != placed.end();) {
            const auto next =
                std::find_if(line + 1, placed.end(), [](const Placed& one) { return !one.item; });
            const int bottom = next == placed.end() ? placed.front().rect.bottom : next->rect.top;
            if (bottom > top) writeLetterLine({line, next}, top, bottom - top);
            top = bottom;
            line = next;
        }
        put("</div></td></tr>\n");
    }

    void writeLetterLine(std::span<const Placed> line, int top, int height) {
        put("<div style=\"", pixels("height", height), "\">");
        int left = 0;
        for (const Placed& one : line) {
            if (!Shows(one)) continue;
            const SIZE size{one.rect.right - one.rect.left, one.rect.bottom - one.rect.top};
            if (left && one.rect.left > left) put("\t");  // takes no room, but is there for who copies it
            put("<span style=\"display:inline-block;vertical-align:top;",
                pixels("margin-left", one.rect.left - left), pixels("margin-top", one.rect.top - top),
                pixels("width", size.cx), pixels("line-height", size.cy),
                (one.look.textFlags & looks::kJustifiedText ? "text-align-last:justify;" : ""),
                (one.look.textFlags & DT_NOCLIP ? "" : "overflow:hidden;"), StyleOf(one.look), "\">",
                one.look.pictureFile.empty() ? EscapedMarkup(one.look.text) : image(one), "</span>");
            left = one.rect.right;
        }
        put("</div>\n");
    }

    static std::string pixels(std::string_view property, int count) {
        return count ? std::string(property) + ':' + std::to_string(count) + "px;" : std::string();
    }

    static std::string span(std::string_view name, long count) {
        return count > 1 ? ' ' + std::string(name) + "=\"" + std::to_string(count) + '"' : "";
    }

    void writeCell(const HtmlCell& cell) {
        put("<td", span("colspan", cell.columns), span("rowspan", cell.lines));
        if (cell.control)
            writeControl(*cell.control);
        else
            put("></td>");
    }

    void writeControl(const Placed& one) {
        put((noWrap_ ? " nowrap" : ""), script_.mark(one), " style=\"", styleOf(one), "\">", contents(one),
            "</td>");
    }

    std::string styleOf(const Placed& one) const {
        std::string style = StyleOf(one.look);
        // Of a group box only its title is here, and a field for entries has a border of its own.
        if (one.item->kind != ZVE_CONTROLKIND::GROUPBOX && !script_.takesEntries(one))
            style += BorderStyle(one.look.border);
        // Browsers make one blank of several, which may be part of a code.
        if (one.look.text.find("  ") != std::string::npos && !one.item->in(one.row).html.isHtml)
            style += noWrap_ ? "white-space:pre;" : "white-space:pre-wrap;";
        return style;
    }

    std::string contents(const Placed& one) {
        if (one.graph) {
            std::ostringstream graph;
            WriteSvg(graph, *one.graph, {one.rect.right - one.rect.left, one.rect.bottom - one.rect.top});
            return graph.str();
        }
        if (one.item->control().embedded) return held(one);
        const Html& html = one.item->in(one.row).html;
        if (html.isHtml) return one.look.text;
        if (one.item->kind == ZVE_CONTROLKIND::BUTTON)
            return "<button type=\"button\">" + plainContents(one) + "</button>";
        if (script_.takesEntries(one)) return script_.entry(one) + html.appended;
        return links_.around(one, plainContents(one)) + html.appended;
    }

    // Its rows are there to be read; nobody types into them.
    std::string held(const Placed& one) {
        const auto object = HeldObject::of(one.item->control().embedded);
        if (!object) return {};
        ZVE_HTMLSETTINGS settings;
        settings.generateJavaScript.value = "0";
        PageScript script(object->report(), settings);
        const SIZE room{one.rect.right - one.rect.left, one.rect.bottom - one.rect.top};
        std::string text = "<div style=\"overflow:hidden;width:" + std::to_string(room.cx) +
                           "px;height:" + std::to_string(room.cy) + "px\">";
        HtmlTable(text, object->report(), settings, script, dc_, goesOn_).write(object->place(room));
        return text + "</div>";
    }

    // Rows have the same pictures, each with all of it. Browsers open no page that is too large.
    std::string addressOf(const std::string& picture, int width) {
        constexpr std::size_t kLargestPage = 200'000'000;
        const auto [known, isNew] = addresses_.try_emplace({picture, width});
        if (isNew) known->second = kxvmPictureAddress(picture, width);
        if (known->second.empty() || held_ + known->second.size() > kLargestPage) return AddressOf(picture);
        held_ += known->second.size();
        return known->second;
    }

    std::string image(const Placed& one) {
        const int width = one.rect.right - one.rect.left, height = one.rect.bottom - one.rect.top;
        const DWORD flags = one.look.textFlags;
        const std::string_view side = flags & DT_RIGHT ? "right" : flags & DT_CENTER ? "center" : "left";
        std::string tag = "<img src=\"" + addressOf(one.look.pictureFile, width) + "\" width=\"" +
                          std::to_string(width) + "\" height=\"" + std::to_string(height) + '"';
        if (one.look.keepsShape)
            (tag += " style=\"object-fit:contain;object-position:").append(side) += " top\"";
        return tag + " alt=\"\">";
    }

    std::string plainContents(const Placed& one) {
        const looks::Look& look = one.look;
        if (!look.pictureFile.empty()) return image(one);
        if (IsCheckBox(one))
            return (look.chosen == 0 ? "&#9745; " : "&#9744; ") +
                   EscapedMarkup(GetTextWithoutMarks(look.text));
        if (!look.items.empty())  // of radio buttons the one that is on
            return look.chosen < 0 ? std::string()
                                   : EscapedMarkup(GetTextWithoutMarks(
                                         look.items[static_cast<std::size_t>(look.chosen)]));
        return EscapedMarkup(look.textFlags & DT_NOPREFIX ? look.text : GetTextWithoutMarks(look.text));
    }

    std::string& out_;
    Report& report_;
    const ZVE_HTMLSETTINGS& settings_;
    PageScript& script_;
    Links links_;
    HDC dc_;
    const GoesOn& goesOn_;
    bool noWrap_, buttons_;
    std::vector<int> edges_;
    std::map<std::pair<std::string, int>, std::string> addresses_;
    std::size_t held_ = 0;
};

// What the object says of its pages, as its expressions have it.
ZVE_OBJECT PageSettings(const Report& report) {
    ZVE_OBJECT said;
    const zve::ObjectScope scope(*report.object);
    for (const zve::Element& element : report.object->object.elements) {
        if (element.section != zve::Section::HTMLTABLE && element.section != zve::Section::HTMLGEN) continue;
        for (zve::Attribute& attribute : said.object.elements.emplace_back(element).attributes) {
            std::string error;
            auto expression = zve::Expression::compile(attribute.expression, scope, error);
            if (expression)
                attribute.value =
                    zve::plainText(zve::Evaluator(std::move(*expression), report.placement).evaluate(1));
        }
    }
    return said;
}

}  // namespace

bool WriteHtml(Report& report, const std::string& title, std::string& out, const GoesOn& goesOn) {
    const ZVE_OBJECT said = PageSettings(report);
    const ZVE_HTMLSETTINGS settings = zveGetHtmlSettings(&said);
    const std::string_view styleSheet = settings.styleSheet.value;
    out += "<!DOCTYPE html>\n<html>\n<head>\n<meta charset=\"utf-8\">\n<title>" + EscapedMarkup(title) +
           "</title>\n";
    // Before the style sheet, which may say something else.
    out += "<style>body { background: " + MarkupColor(report.plan.ground.colorIn(1)) + " }</style>\n";
    if (!styleSheet.empty()) out += "<link rel=\"stylesheet\" href=\"" + EscapedMarkup(styleSheet) + "\">\n";
    PageScript script(report, settings);
    if (script.isWanted()) out += script.functions();
    out += "</head>\n<body>\n";
    const Measuring dc;
    if (!HtmlTable(out, report, settings, script, dc, goesOn).write()) return false;
    if (script.isWanted() && !script.write(out, goesOn)) return false;
    out += "</body>\n</html>\n";
    return true;
}

}  // namespace control
