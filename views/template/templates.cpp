// Opening, storing and deleting the templates of an object.
#include "engine/property/letter_case.h"
#include "painter/object/messages.h"
#include "painter/object/titles.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "views/template/new_template.h"
#include "views/template/view.h"

using xmltemplate::Document;

namespace {

// Undo step made of two whole snapshots of the template instead of a description of the change.
// Both directions go through the same callback, which gets the state to show.
class TemplateChange final : public IKX_Undo {
  public:
    using Show = std::function<void(const ZVE_XMLTEMPLATE& former)>;
    TemplateChange(Show show, ZVE_XMLTEMPLATE before, ZVE_XMLTEMPLATE after)
        : show_(std::move(show)), before_(std::move(before)), after_(std::move(after)) {}

    HRESULT Undo() override { return show_(before_), S_OK; }
    HRESULT Redo() override { return show_(after_), S_OK; }
    std::string Describe() const override { return LoadString(zvResources(), texts::kPropertyChangeStep); }

  private:
    Show show_;
    ZVE_XMLTEMPLATE before_, after_;
};

}  // namespace

ZVE_XMLTEMPLATES CKXWS_ExpTemplateXMLView::templates() const {
    return zveGetExportSettings(painter_->object->source.get()).templates;
}

// What the object has under the open template's name.
ZVE_XMLTEMPLATE CKXWS_ExpTemplateXMLView::kept() const {
    const ZVE_XMLTEMPLATES all = templates();
    const ZVE_XMLTEMPLATE* found = document_.name.empty() ? nullptr : all.find(document_.name);
    return found ? *found : ZVE_XMLTEMPLATE();
}

// Undoing a save leaves the template as it was before: changed.
bool CKXWS_ExpTemplateXMLView::isModified() const {
    // There are two ways to count as changed: the text differs from opened_, or the object's entry
    // differs from keptAs_. After a save both match; if the design step is then undone, the
    // document still equals opened_, but kept() gives the older entry and the second test holds.
    // painter_ is tested first because kept() reads through it.
    return painter_ && document_.root() && (document_.stored() != opened_ || kept() != keptAs_);
}

// Makes the present state the one that isModified() compares with. On saving it must run after the
// design edit, since kept() looks the entry up in the object.
void CKXWS_ExpTemplateXMLView::settle() {
    opened_ = document_.stored();
    keptAs_ = kept();
    site().SetTitle(GetTitle());
}

// The order matters: lost_ and the tree's items hold pointers to nodes of the old document, so
// both are emptied before document_ is replaced.
void CKXWS_ExpTemplateXMLView::show(Document document) {
    lost_.clear();
    tree_.clear();
    document_ = std::move(document);
    showTemplate();
}

void CKXWS_ExpTemplateXMLView::edit(Document document) {
    show(std::move(document));
    forgetSteps();
    settle();
}

// The person has changed it: that can be undone.
void CKXWS_ExpTemplateXMLView::changed() {
    showTemplate();
    const ZVE_XMLTEMPLATE before = std::exchange(latest_, document_.stored());
    if (latest_ == before) return;
    steps_.push(std::make_shared<TemplateChange>([this](const ZVE_XMLTEMPLATE& former) { bringBack(former); },
                                                 before, latest_));
    kxsysFrameCommandDone(painter_->app, painter_->documentWindow);  // it can be undone now
}

void CKXWS_ExpTemplateXMLView::forgetSteps() {
    latest_ = document_.stored();
    steps_.clear();
}

// Under the name that it has by now. What is selected shows where the two differ.
void CKXWS_ExpTemplateXMLView::bringBack(const ZVE_XMLTEMPLATE& former) {
    Document read;
    if (!read.load(former)) return;
    read.name = document_.name;
    read.comment = document_.comment;
    // Walks both documents in step and stops at the first pair whose texts differ; place is then
    // the node on the incoming side. With a, b, c open and a, b, d coming, d gets selected. If the
    // open document ends first, as with a, b against a, b, c, it stays at b.
    const Node *left = &document_.nodes(), *came = &read.nodes(), *place = read.root();
    while ((left = xmltemplate::nextNode(left, &document_.nodes())) &&
           (came = xmltemplate::nextNode(came, &read.nodes()))) {
        place = came;
        if (kxvmXmlNodeText(*left) != kxvmXmlNodeText(*came)) break;
    }
    // place points into read, so the move must leave the nodes at their addresses for select() to
    // find it.
    show(std::move(read));
    // latest_ follows without a new step being pushed; otherwise the next changed() would record a
    // wrong former state.
    latest_ = document_.stored();
    tree_.select(place);
}

void CKXWS_ExpTemplateXMLView::propose() {
    edit(xmltemplate::newDefaultTemplate(*painter_));
    proposed_ = opened_;
}

void CKXWS_ExpTemplateXMLView::changeTemplates(
    PZV_STEP step, const std::function<void(ZVE_XMLTEMPLATES& templates)>& change) {
    ZVE_XMLTEMPLATES changed = templates();
    change(changed);
    // Finds a reference to a template that this change removes: in the list before it, but not
    // after. With A and B stored and B removed, a usetemplate of B is stale, while one naming an
    // unknown C is left alone.
    const auto isStale = [&](const zve::Attribute& attribute) {
        return attribute.property == zve::PropertyId("usetemplate") && !attribute.value.empty() &&
               !changed.find(attribute.value) && templates().find(attribute.value);
    };
    steps_.changeDesign([&] {
        pzvEditDesign(*painter_, step, [&](zve::Object& object) {
            // The attributes are tested before the new list is written, as isStale asks
            // templates() for the old one.
            for (const zve::Section user : {zve::Section::EXPORT_XML, zve::Section::IMPORT_XML})
                if (zve::Element* settings = object.first(user)) std::erase_if(settings->attributes, isStale);
            zveWriteTemplates(changed, object.need(zve::Section::EXPORT_XML));
        });
    });
}

// Loads into a separate document first, so a template that is missing or can't be parsed leaves
// the open one untouched.
bool CKXWS_ExpTemplateXMLView::openTemplate(HWND owner, const std::string& name) {
    const ZVE_XMLTEMPLATES all = templates();
    const ZVE_XMLTEMPLATE* found = all.find(name);
    Document read;
    if (found && read.load(*found)) {
        edit(std::move(read));
        return true;
    }
    pzvTellTemplateError(
        owner, found ? read.getLastError() + "\r\n" + pzvFormatFromId(texts::kTemplateParseError, {name})
                     : pzvFormatFromId(texts::kTemplateNotFound, {name}));
    return false;
}

// The one by which the object is exported, else the first one, else a new one.
void CKXWS_ExpTemplateXMLView::openCurrentTemplate() {
    const ZVE_EXPORTSETTINGS settings = zveGetExportSettings(painter_->object->source.get());
    const ZVE_XMLTEMPLATE* current = settings.templates.find(settings.useTemplate.value);
    if (!current && !settings.templates.all().empty()) current = &settings.templates.all().front();
    if (!current || !openTemplate(window(), current->name)) propose();
}

// Without a name the dialog comes first; its callback sets the name and calls this method again.
bool CKXWS_ExpTemplateXMLView::storeTemplate() {
    if (document_.name.empty()) return saveTemplateDialog();
    changeTemplates(PZVSTEP_CHANGE, [&](ZVE_XMLTEMPLATES& all) { all.store(document_.stored()); });
    settle();
    latest_ = opened_;  // maybe under another name
    return true;
}

bool CKXWS_ExpTemplateXMLView::saveTemplateDialog() {
    return pzvXmlSaveTemplateDialog(window(), templates(), {document_.name, document_.comment},
                                    [this](HWND, const PZV_XMLTEMPLATENAME& entered) {
                                        document_.name = entered.name;
                                        document_.comment = entered.comment;
                                        return storeTemplate();
                                    });
}

void CKXWS_ExpTemplateXMLView::deleteTemplate(HWND owner, const std::string& name) {
    if (!templates().find(name) || pzvMessageFromId(*painter_, owner, MB_YESNO | MB_ICONQUESTION,
                                                    texts::kDeleteTemplate, {name}) != IDYES)
        return;
    changeTemplates(PZVSTEP_CHANGE, [&](ZVE_XMLTEMPLATES& all) { all.remove(name); });
    // The object's list no longer has the name here, so openCurrentTemplate() can't choose it
    // again.
    if (zve::sameName(name, document_.name)) openCurrentTemplate();
}

bool CKXWS_ExpTemplateXMLView::promptSaveTemplate() {
    if (!isModified()) return true;
    const std::string name = document_.name.empty() ? pzvMenuTitle(*painter_, false) : document_.name;
    const int answer =
        MessageBox(window(), pzvFormatFromId(texts::kSaveChanges, {name}),
                   LoadString(zvResources(), texts::kTemplateTitle), MB_YESNOCANCEL | MB_ICONQUESTION);
    // True means that the caller may go on: Yes gives the result of storing, No gives true, and
    // Cancel or a closed box gives false.
    return answer == IDYES ? storeTemplate() : answer == IDNO;
}

// ---- Commands ----

void CKXWS_ExpTemplateXMLView::newTemplate() {
    if (promptSaveTemplate()) edit(xmltemplate::newTemplate(*painter_));
}

void CKXWS_ExpTemplateXMLView::newDefaultTemplate() {
    if (promptSaveTemplate()) propose();
}

void CKXWS_ExpTemplateXMLView::openTemplateDialog() {
    if (!promptSaveTemplate()) return;
    pzvXmlOpenTemplateDialog(
        window(),
        {.templates = [this] { return templates(); },
         .current = [this] { return document_.name; },
         .open = [this](HWND dialog, const std::string& name) { return openTemplate(dialog, name); },
         .remove = [this](HWND dialog, const std::string& name) { deleteTemplate(dialog, name); },
         .showsComments = showsComments_});
}

void CKXWS_ExpTemplateXMLView::schemaOptions() {
    // The dialog works on a copy; cancelling leaves the schema as it was and records no step.
    PZV_XMLSCHEMA schema{document_.schema.prefix, document_.schema.uri, document_.schema.rootName};
    const auto allowsName = [this](HWND dialog, const std::string& name) {
        const bool isName = document_.allowsName(name);
        if (!isName) pzvTellTemplateError(dialog, document_.getLastError());
        return isName;
    };
    if (!pzvXmlSchemaDialog(window(), schema, allowsName)) return;
    document_.schema = {schema.prefix, schema.uri, schema.rootName};
    changed();
}
