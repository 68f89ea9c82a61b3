// How an object looks in the OLE control that holds it: as it stands there, with the rows that it brought
// along.
#include "engine/source/embedded.h"

#include <map>

#include "control/control.h"
#include "control/held_object.h"
#include "control/layout/measuring.h"

namespace control {
namespace {

Report::Object Open(std::string_view data) {
    std::string_view blocks;
    Report::Object object(zve::partWhole(data, blocks) ? zveCompile(data) : nullptr);
    if (object) zve::readEmbedded(object->object, blocks);
    return object;
}

}  // namespace

std::shared_ptr<HeldObject> HeldObject::of(const Data& data) {
    using Key = std::weak_ptr<const std::string>;
    static std::map<Key, std::shared_ptr<HeldObject>, std::owner_less<Key>> kept;
    if (!data) return nullptr;
    if (const auto known = kept.find(data); known != kept.end()) return known->second;
    std::erase_if(kept, [](const auto& one) { return one.first.expired(); });
    Report::Object object = Open(*data);
    return kept[data] = object ? std::make_shared<HeldObject>(std::move(object)) : nullptr;
}

std::vector<Placed> HeldObject::place(SIZE room) {
    const Measuring dc;
    report_.height(dc, room);
    std::vector<Placed> placed;
    report_.place(dc, {0, 0}, {0, room.cy}, placed);
    return placed;
}

void HeldObject::draw(looks::Canvas& canvas, const RECT& rect) {
    const looks::AxisScale x{canvas.x().numerator, canvas.x().denominator, rect.left};
    const looks::AxisScale y{canvas.y().numerator, canvas.y().denominator, rect.top};
    const SIZE room{x.layoutAt(rect.right), y.layoutAt(rect.bottom)};
    RECT area{};
    if (!IntersectRect(&area, rect, canvas.clipped())) return;
    looks::View view = canvas.view();
    view.ground = report_.plan.ground.colorIn(1);
    view.outlines = false;
    canvas.lend([&] {
        const auto device =
            canvas.printing() ? looks::Canvas::Device::Printer : looks::Canvas::Device::Screen;
        looks::Canvas own(view, canvas.dc(), device, x, y, area);
        own.fill(area, kxvmColorTranslate(view.ground));
        for (const Placed& one : place(room)) Draw(own, one, pictures_);
    });
    // The next one may be drawn at another zoom, or on another printer.
    report_.dropObjects(&looks::AttributeSet::dropScreenObjects);
    report_.dropObjects(&looks::AttributeSet::dropPrinterObjects);
    pictures_.forget();
}

}  // namespace control

bool zveDrawEmbedded(looks::Canvas& canvas, const RECT& rect,
                     const std::shared_ptr<const std::string>& data) {
    const auto held = control::HeldObject::of(data);
    if (held) held->draw(canvas, rect);
    return held != nullptr;
}
