// The view in which a person builds the templates by which the object is exported to XML, and imported.
#pragma once

#include "dialogs/template/template_dialogs.h"
#include "painter/views/view.h"
#include "views/own_steps.h"
#include "views/template/tree.h"

class CKXWS_ExpTemplateXMLView final : public CKXWS_View, public IKX_DropTarget {
  public:
    CKXWS_ExpTemplateXMLView(std::shared_ptr<KXServiceRegistry> registry, std::shared_ptr<IVS_ViewSite> site);

    HRESULT QueryClose() override { return promptSaveTemplate() ? S_OK : E_FAIL; }
    std::string GetTitle() const override;
    HRESULT Notify(unsigned event, WPARAM wParam, LPARAM lParam) override;

    unsigned DragEnter(const KXDragData& data, POINT point) override { return DragOver(data, point); }
    unsigned DragOver(const KXDragData& data, POINT point) override;
    void DragLeave() override {}
    unsigned Drop(const KXDragData& data, POINT point) override;

  protected:
    LRESULT windowProc(UINT message, WPARAM wParam, LPARAM lParam) override;
    void onCreate() override;
    void onDestroy() override;
    LRESULT onCommand(const PZV_COMMANDRECORD& command) override;

  private:
    using Node = IKX_XmlNode;
    using Place = xmltemplate::Place;
    // Of commands on a node: where it stands to what the command makes or changes.
    enum class Target { Edited, Parent, Next };

    // ---- Templates ----
    void followObject();
    void show(xmltemplate::Document document);
    void edit(xmltemplate::Document document);
    void changed();
    void forgetSteps();
    void bringBack(const ZVE_XMLTEMPLATE& former);
    void propose();
    void settle();
    bool isModified() const;
    ZVE_XMLTEMPLATES templates() const;
    ZVE_XMLTEMPLATE kept() const;
    void changeTemplates(PZV_STEP step, const std::function<void(ZVE_XMLTEMPLATES& templates)>& change);
    bool openTemplate(HWND owner, const std::string& name);
    void openCurrentTemplate();
    bool storeTemplate();
    void deleteTemplate(HWND owner, const std::string& name);
    bool promptSaveTemplate();  // false: the person goes on with the template
    bool saveTemplateDialog();

    // ---- Commands ----
    void newTemplate();
    void newDefaultTemplate();
    void openTemplateDialog();
    void saveTemplate() { storeTemplate(); }
    void saveTemplateAs() { saveTemplateDialog(); }
    void deleteOpenTemplate() { deleteTemplate(window(), document_.name); }
    void schemaOptions();

    void editDeclaration(const Place& place);
    void editDocType(const Place& place);
    void editElement(const Place& place);
    void editAttributes(const Place& place);
    void editControlReference(const Place& place);
    void editExpression(const Place& place);
    void editText(const Place& place) { editLabel(place, xmltemplate::Kind::Text); }
    void editCData(const Place& place);
    void editComment(const Place& place);
    void editInstruction(const Place& place);
    void editNode(const Place& place);
    void deleteNode(const Place& place);
    void startDetail(const Place& place);
    void startGroupHeader(const Place& place);

    // ---- The tree ----
    void runCommand(unsigned command);
    Place placeFor(Target target) const;
    void editLabel(const Place& place, xmltemplate::Kind kind);
    bool take(HWND owner, const Node* made);
    std::optional<std::string> askCondition(HWND owner, const std::string& known) const;
    void showTemplate();
    LRESULT onTreeNotify(NMHDR& notice);
    void acceptLabel(const NMTVDISPINFO& typed);
    void showTextCommands();
    bool finishLabel();  // false: the document refuses it, and the person goes on with it
    bool onKey(WORD key);
    bool canRename() const;
    void onClick();
    bool onDoubleClick();
    void contextMenu();

    // ---- The design ----
    void follow(const PZV_EDIT& edit);

    PZV_PAINTER* painter_ = nullptr;
    xmltemplate::Tree tree_;
    xmltemplate::Document document_;
    ZVE_XMLTEMPLATE opened_;    // what the document was when it was made, opened or stored
    ZVE_XMLTEMPLATE keptAs_;    // what the object had under its name then
    ZVE_XMLTEMPLATE proposed_;  // made from the design, and nobody's work yet
    ZVE_XMLTEMPLATE latest_;    // after the last step that can be taken back
    views::OwnSteps steps_;
    Place typed_;                // where the node goes whose label is typed
    bool refusedLabel_ = false;  // the last one
    bool showsComments_ = true;  // in the dialog that opens templates
    std::vector<xmltemplate::LostReference> lost_;
};

// Null when its window can't be made.
std::shared_ptr<IVS_ViewWindow> KXWS_CreateExpTemplateXMLView(std::shared_ptr<KXServiceRegistry> registry,
                                                              std::shared_ptr<IVS_ViewSite> site,
                                                              HWND parent);
