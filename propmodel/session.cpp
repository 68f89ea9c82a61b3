#include "propmodel/session.h"

#include <algorithm>
#include <unordered_set>
#include <utility>

#include "painter/object/band_places.h"
#include "painter/parts/design.h"
#include "painter/selection/selection.h"
#include "propmodel/changes_for_preview.h"
#include "propmodel/propmodel.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "scope/raised.h"

namespace {

bool HasBand(const PZV_PAINTER& painter, HSECTION wanted) {
    if (pzvIsLayer(wanted)) return true;
    HSECTION band = kxDrawGetSectionFirst(painter.surface);
    while (band && band != wanted) band = kxDrawGetSectionNext(painter.surface, band);
    return band != nullptr;
}

// Part of what a column says stands with the table, and the object as a whole shows what its controls do.
class Touched {
  public:
    explicit Touched(const PZV_EDIT& edit) : all_(std::ranges::any_of(edit, &PZV_EDITED::isOfDesign)) {
        for (const PZV_EDITED& edited : edit)
            if (!edited.isOfDesign())
                controls_.insert(
                    std::get<PZV_SAVEDCONTROL>(edited.before ? *edited.before : *edited.after).record.id);
    }
    bool has(const PZV_SUBJECT& subject) const {
        const auto* id = std::get_if<PZV_CONTROLID>(&subject);
        return all_ || (id ? controls_.contains(*id) : std::holds_alternative<PZV_DESIGN>(subject));
    }

  private:
    bool all_;
    std::unordered_set<PZV_CONTROLID> controls_;
};

}  // namespace

PZV_PROPERTYSESSION::PZV_PROPERTYSESSION(PZV_PAINTER& painter)
    : painter_(&painter), publisher_(painter.registry->QueryService<IKX_Publisher>()) {
    publisher_->Subscribe(this);
}

PZV_PROPERTYSESSION& PZV_PROPERTYSESSION::of(PZV_PAINTER& painter) {
    auto session = painter.registry->QueryService<PZV_PROPERTYSESSION>();
    if (!session || session->painter_ != &painter) {
        session = std::make_shared<PZV_PROPERTYSESSION>(painter);
        painter.registry->RegisterService(session);
    }
    return *session;
}

std::optional<PZV_ITEM> PZV_PROPERTYSESSION::find(const PZV_SUBJECT& subject) {
    if (!painter_ || !painter_->object) return std::nullopt;
    PZV_ITEM item{*painter_, chosen_};
    if (const auto* id = std::get_if<PZV_CONTROLID>(&subject)) {
        item.control = pzvFindControl(*painter_, *id);
        if (!item.control) return std::nullopt;
    } else if (const auto* band = std::get_if<HSECTION>(&subject)) {
        if (!HasBand(*painter_, *band)) return std::nullopt;
        item.band = *band;
    }
    return item;
}

// A presentation that is one graph or OLE object shows that with the whole.
std::vector<PZV_ROW> PZV_PROPERTYSESSION::rowsOf(const PZV_SUBJECT& subject) {
    std::vector<PZV_ROW> rows;
    const auto add = [&](const PZV_SUBJECT& part) {
        const std::optional<PZV_ITEM> item = find(part);
        if (!item) return;
        for (const PZV_PROPERTY* property : pzvPropertiesOf(*item)) rows.push_back({part, property});
    };
    if (std::holds_alternative<PZV_DESIGN>(subject) && painter_ && painter_->object)
        for (const HGOB gob : {painter_->object->graphOnly, painter_->object->oleOnly})
            if (const PZV_CONTROL* control = pzvControlOf(*painter_, gob)) add(control->id);
    add(subject);
    return rows;
}

std::vector<PZV_ROW> PZV_PROPERTYSESSION::shownRowsOf(const PZV_SUBJECT& subject) {
    std::vector<PZV_ROW> rows = rowsOf(subject);
    if (subjects_.size() > 1)
        std::erase_if(rows, [](const PZV_ROW& row) { return pzvIsForOne(*row.property); });
    return rows;
}

std::shared_ptr<PZV_TYPE> PZV_PROPERTYSESSION::typeOf(const PZV_SUBJECT& subject) {
    const auto type = std::make_shared<PZV_TYPE>(shared_from_this(), std::vector{subject}, rowsOf(subject));
    others_.emplace_back(type);
    return type;
}

// Controls with the same rows are one type: a selection of thousands then costs little more than one.
std::vector<std::shared_ptr<PZV_TYPE>> PZV_PROPERTYSESSION::selectedTypes() {
    struct Alike {
        std::vector<PZV_ROW> rows;
        std::vector<PZV_SUBJECT> subjects;
    };
    std::vector<Alike> found;
    for (const PZV_SUBJECT& subject : subjects_) {
        std::vector<PZV_ROW> rows = shownRowsOf(subject);
        const auto alike = std::ranges::find_if(found, [&rows](const Alike& other) {
            return std::ranges::equal(rows, other.rows, {}, &PZV_ROW::property, &PZV_ROW::property);
        });
        if (alike == found.end())
            found.push_back({std::move(rows), {subject}});
        else
            alike->subjects.push_back(subject);
    }
    std::vector<std::shared_ptr<PZV_TYPE>> types;
    for (Alike& alike : found)
        types.push_back(
            std::make_shared<PZV_TYPE>(shared_from_this(), std::move(alike.subjects), alike.rows));
    return types;
}

void PZV_PROPERTYSESSION::publish(const std::vector<PZV_SUBJECT>& subjects) {
    if (std::exchange(subjects_, subjects) != subjects) chosen_ = {};
    const std::vector<std::shared_ptr<PZV_TYPE>> made = selectedTypes();
    const KX_TYPELIST types(made.begin(), made.end());
    std::erase_if(others_, [](const auto& other) { return other.expired(); });
    others_.insert(others_.end(), shown_.begin(), shown_.end());
    shown_.assign(made.begin(), made.end());
    const bool areControls = subjects.empty() || std::holds_alternative<PZV_CONTROLID>(subjects.front());
    if (areControls)
        publisher_->Publish(this, KXPL_SELECTION, reinterpret_cast<WPARAM>(&types), 0);
    else
        publisher_->Publish(this, KXPL_OBJECT, reinterpret_cast<WPARAM>(&types.front()), 0);
}

bool PZV_PROPERTYSESSION::write(const std::function<bool()>& change) {
    const PZV_CHOSEN before = chosen_;
    const scope::Raised writing(writing_);
    if (!change()) return false;
    // Rows that several parts share stand for another one now, which is no edit.
    if (chosen_ != before) tellProperties([](const PZV_SUBJECT&) { return true; });
    return true;
}

void PZV_PROPERTYSESSION::tellPreview(const PZV_EDIT& edit) {
    const std::string assignments = pzvAssignmentsOf(*painter_, edit);
    if (!assignments.empty())
        publisher_->Publish(this, PZVE_HOSTCHANGE, reinterpret_cast<WPARAM>(assignments.c_str()), 0);
}

// Lists of controls show names and tags.
void PZV_PROPERTYSESSION::tellLists(const PZV_EDIT& edit) {
    for (const PZV_EDITED& edited : edit) {
        if (!edited.before || !edited.after || edited.isOfDesign()) continue;
        const PZV_CONTROL& before = std::get<PZV_SAVEDCONTROL>(*edited.before).record;
        const PZV_CONTROL& after = std::get<PZV_SAVEDCONTROL>(*edited.after).record;
        if (before.name != after.name || before.value("tag") != after.value("tag"))
            publisher_->Publish(this, PZVE_CONTROLLIST, reinterpret_cast<WPARAM>(after.gob), 0);
    }
}

// A row stands for all that is selected: one of them is enough to have it read again.
bool PZV_PROPERTYSESSION::tellView(const IsChanged& isChanged) {
    std::shared_ptr<PZV_TYPE> touched;
    for (const auto& shown : shown_) {
        const auto type = shown.lock();
        if (!type) continue;
        for (const PZV_SUBJECT& subject : type->subjects()) {
            if (!isChanged(subject) || !find(subject)) continue;
            hasOtherRows_ = hasOtherRows_ || !type->has(shownRowsOf(subject));
            touched = type;
        }
    }
    if (!touched) return false;
    viewAnswers_ = false;
    const scope::Raised telling(telling_);
    for (PZV_VARIABLE& variable : touched->variables()) variable.tellChange();
    return writing_ && !viewAnswers_ && !list_.expired();
}

void PZV_PROPERTYSESSION::tellHolders(const IsChanged& isChanged) {
    std::erase_if(others_, [](const auto& other) { return other.expired(); });
    for (const auto& other : std::vector(others_)) {
        const auto type = other.lock();
        if (type && std::ranges::any_of(type->subjects(), isChanged))
            for (PZV_VARIABLE& variable : type->variables()) variable.tellChange();
    }
}

void PZV_PROPERTYSESSION::tellProperties(const IsChanged& isChanged) {
    const bool isViewAtWork = tellView(isChanged);
    tellHolders(isChanged);
    if (!isViewAtWork) settle();
}

// A row stands for all that is selected: it is greyed or hidden as soon as one of them needs that.
bool PZV_PROPERTYSESSION::allow(std::string_view name, bool (*PZV_MORE::*rule)(const PZV_ITEM& item)) const {
    return std::ranges::all_of(shown_, [&](const auto& shown) {
        const auto type = shown.lock();
        const auto variable =
            type ? std::dynamic_pointer_cast<PZV_VARIABLE>(type->GetVariable(name)) : nullptr;
        const auto allows = variable ? variable->row()->more.*rule : nullptr;
        return !allows || std::ranges::all_of(variable->items(), allows);
    });
}

void PZV_PROPERTYSESSION::adjust(IKX_PropertyList& list, const PZV_VARIABLE& variable) {
    const PZV_MORE& more = variable.row()->more;
    const std::string_view name = variable.row()->name;
    const std::optional<PZV_ITEM> item = find(variable.row().subject);
    const auto entry = list.FindEntry(name);
    if (!item || !entry) return;
    entry->Enable(allow(name, &PZV_MORE::enabled));
    entry->SwitchOn(allow(name, &PZV_MORE::shown));
    if (!onlyOne()) return;  // a format for dates is none for the texts beside them
    entry->EnableButton(more.press != nullptr);
    if (more.choices) more.choices(*item, entry->GetChoiceList());
}

std::shared_ptr<PZV_TYPE> PZV_PROPERTYSESSION::onlyOne() const {
    return subjects_.size() == 1 && !shown_.empty() ? shown_.front().lock() : nullptr;
}

void PZV_PROPERTYSESSION::settle() {
    if (std::exchange(hasOtherRows_, false)) return publish(std::vector(subjects_));
    const auto list = list_.lock();
    const auto first = shown_.empty() ? nullptr : shown_.front().lock();
    if (!list || !first) return;
    list->HoldRedraw(true);
    for (const PZV_VARIABLE& variable : first->variables()) adjust(*list, variable);
    list->HoldRedraw(false);
}

HRESULT PZV_PROPERTYSESSION::Notify(unsigned event, WPARAM wParam, LPARAM) {
    if (event == PZVE_OBJECTGONE) painter_ = nullptr;
    if (!painter_) return S_OK;
    if (event == PZVE_EDITED) {
        const auto& edit = *reinterpret_cast<const PZV_EDIT*>(wParam);
        tellPreview(edit);
        tellLists(edit);
        const Touched changed(edit);
        tellProperties([&changed](const PZV_SUBJECT& subject) { return changed.has(subject); });
    } else if (event == PZVE_STYLECHANGE) {
        publish({PZV_DESIGN{}});
    } else if (event == KXPL_LIST) {
        auto& request = *reinterpret_cast<KX_LISTREQUEST*>(wParam);
        if (shown_.empty() || request.types.empty() || request.types.front() != shown_.front().lock())
            return S_OK;
        request.callback = weak_from_this();
        list_ = request.list;
        settle();
    }
    return S_OK;
}

// The view has changed all that it wanted to, or was told that something has changed.
void PZV_PROPERTYSESSION::OnEntryChanged(const std::shared_ptr<IKX_PropertyEntry>&) {
    if (telling_)
        viewAnswers_ = true;
    else
        settle();
}

void PZV_PROPERTYSESSION::ForwardButton(const std::shared_ptr<IKX_PropertyEntry>& entry,
                                        KX_ENTRYBUTTON& button) {
    const auto type = onlyOne();
    if (!type) {
        if (painter_) kxsysMessageById(painter_->app, zvResources(), texts::kEditedOneByOne, KXMSG_WARNING);
        return;
    }
    for (const PZV_VARIABLE& variable : type->variables())
        if (variable.row()->name == entry->GetName() && variable.row()->more.press)
            if (const std::optional<PZV_ITEM> item = find(variable.row().subject))
                button.newValue = variable.row()->more.press(*item, button.owner);
    // Its dialog may have brought new choices.
    settle();
}

// ---- What others call ----

void pzvPublishSelection(PZV_PAINTER& painter, HGOB gob) {
    std::vector<PZV_SUBJECT> subjects;
    if (pzvKindOf(painter, gob) == PZV_KIND::SELECTION)
        for (const PZV_CONTROL* control : pzvSelectedControls(painter)) subjects.emplace_back(control->id);
    else if (const PZV_CONTROL* control = pzvControlOf(painter, gob))
        subjects.emplace_back(control->id);
    PZV_PROPERTYSESSION::of(painter).publish(subjects);
}

void pzvPublishBandSelection(PZV_PAINTER& painter, HSECTION band) {
    PZV_PROPERTYSESSION::of(painter).publish({band});
}

void pzvPublishObjectSelection(PZV_PAINTER& painter) {
    PZV_PROPERTYSESSION::of(painter).publish({PZV_DESIGN{}});
}
