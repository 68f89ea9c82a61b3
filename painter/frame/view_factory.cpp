#include "painter/frame/view_factory.h"

#include <algorithm>

#include "painter/views/design_view.h"
#include "views/columns/column_view.h"
#include "views/control_list.h"
#include "views/data/data_view.h"
#include "views/preview/preview.h"
#include "views/template/view.h"

namespace {

using Creator = std::shared_ptr<IVS_ViewWindow> (*)(std::shared_ptr<KXServiceRegistry> registry,
                                                    std::shared_ptr<IVS_ViewSite> site, HWND parent);
struct ViewKind {
    std::string_view code;
    Creator create;
};
// A view that isn't here leaves its place in the layout free.
constexpr ViewKind kViews[] = {
    {PZVIEW_DESIGN, KXWS_CreateZevoformLayoutView},       {PZVIEW_PREVIEW, KXWS_CreatePreviewView},
    {PZVIEW_COLUMNS, KXWS_CreateColumnSpecificationView}, {PZVIEW_DATA, KXWS_CreateDataView},
    {PZVIEW_CONTROLS, KXWS_CreateControlListView},        {PZVIEW_XML, KXWS_CreateExpTemplateXMLView},
    {PZVIEW_PROPERTIES, kxdevPropertyViewCreate},
};

const ViewKind* FindView(std::string_view code) {
    const auto found = std::ranges::find(kViews, code, &ViewKind::code);
    return found == std::end(kViews) ? nullptr : &*found;
}

class CKXWS_ViewFactory final : public IVS_ViewFactory {
  public:
    explicit CKXWS_ViewFactory(std::shared_ptr<KXServiceRegistry> registry)
        : registry_(std::move(registry)) {}
    std::shared_ptr<IVS_ViewWindow> CreateView(std::shared_ptr<IVS_ViewSite> site, HWND parent,
                                               std::string_view viewCode) override {
        const ViewKind* kind = FindView(viewCode);
        return kind ? kind->create(registry_, std::move(site), parent) : nullptr;
    }

  private:
    std::shared_ptr<KXServiceRegistry> registry_;
};

}  // namespace

std::shared_ptr<IVS_ViewFactory> pzvCreateViewFactory(std::shared_ptr<KXServiceRegistry> registry) {
    return std::make_shared<CKXWS_ViewFactory>(std::move(registry));
}

bool pzvHasView(std::string_view viewCode) {
    return FindView(viewCode) != nullptr;
}
