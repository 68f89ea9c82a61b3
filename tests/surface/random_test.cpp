// Thousands of random steps must keep the surface's records true to each other.
#include <random>
#include <set>

#include "owner.h"
#include "surface/gob_list.h"

namespace {

using namespace surface;

// Takes random steps through the surface's functions and input, and compares its records with each
// other after each one. The seed is fixed, so a failing walk can be repeated with the same build.
// Another compiler may walk differently, since C++ leaves open in which order several rolls among
// a call's arguments are made.
class RandomWalk : public SurfaceTest {
  protected:
    // Gives 0 to sides - 1, so sides must be at least 1.
    int roll(int sides) { return static_cast<int>(random_() % static_cast<unsigned>(sides)); }
    HGOB anyGob() {
        std::vector<HGOB> all;
        ContextRef(surface)->gobs.forEach([&](const KXDRAW_GOB& gob) { all.push_back(gob.handle); });
        // Returns null on an empty surface, and the steps pass that on, so the surface's functions
        // are also tried with no gob. Members of groups can be picked as well.
        return all.empty() ? nullptr : all[static_cast<std::size_t>(roll(static_cast<int>(all.size())))];
    }
    HSECTION anySection() {
        const ContextRef context(surface);
        const int count = static_cast<int>(context->sections.size());
        // Two more than there are bands: the extra picks stand for the layers behind and in front.
        // Without any band the pick is between those two.
        const int pick = roll(count + 2);
        return pick < count ? context->sections[static_cast<std::size_t>(pick)]->handle
                            : (pick == count ? SECTION_BACKGROUND : SECTION_FOREGROUND);
    }
    HGRIDCOLUMN anyColumn() { return kxDrawColumnGet(surface, roll(600)); }
    HGOB make() {
        const int x = roll(400);
        const int y = roll(600);
        return box(x, y, x + roll(120), y + roll(60), anySection());
    }
    void step();
    void checkList(const KXDRAW_GOB* first, const KXDRAW_GOB* last, const KXDRAW_GOB* group,
                   std::set<const KXDRAW_GOB*>& seen);
    void check();

    std::mt19937 random_{20261224};
};

// Picks one entry of the table, each with the same chance. An entry listed twice, like the first,
// comes up twice as often, which keeps gobs coming while other steps delete them.
void RandomWalk::step() {
    const std::function<void()> steps[] = {
        [&] { make(); },
        [&] { make(); },
        [&] {
            kxDrawLine(surface, anySection(), nullptr, pen, background, roll(400), roll(400), roll(400), 7);
        },
        [&] { kxDrawGobDelete(surface, anyGob(), roll(2)); },
        [&] {
            const HGOB gone = anyGob();
            kxDrawGobDelete(surface, gone, true);
            // A newly made gob takes over the handle of the one just deleted, so looking that
            // handle up must now lead to the new gob.
            kxDrawGobRestoreHandle(surface, make(), gone);
        },
        [&] { kxDrawHilite(surface, anyGob()); },
        [&] {
            // The picks may name the same gob several times, or a group, or one of its members.
            selectionOf({anyGob(), anyGob(), anyGob()});
        },
        [&] { kxDrawGroupDisolve(surface, anyGob()); },
        [&] {
            const HGOB group = anyGob();
            kxDrawGroupRemove(surface, group, kxDrawGetGroupFirst(surface, group));
        },
        [&] {
            kxDrawGroupBegin(surface, anySection(), nullptr, roll(2) ? anyGob() : nullptr);
            make();
            make();
            kxDrawGroupEnd(surface);
        },
        [&] { kxDrawGobTop(surface, anyGob()); },
        [&] { kxDrawGobBottom(surface, anyGob()); },
        [&] {
            // Moves a gob to the top and then gives it back its old order, which has to bring it
            // to its old place in the list.
            const HGOB a = anyGob();
            const std::int64_t order = kxDrawGetGobOrder(surface, a);
            kxDrawGobTop(surface, a);
            kxDrawSetGobOrder(surface, a, order);
        },
        [&] { kxDrawSetSection(surface, anyGob(), anySection()); },
        [&] { kxDrawSection(surface, nullptr, 1, roll(700), "band [1]", 0xFFFFFF, nullptr); },
        [&] { kxDrawSectionInsert(surface, nullptr, 1, anySection(), "in"); },
        [&] { kxDrawSectionSize(surface, anySection(), roll(60) - 20); },
        [&] {
            // Bands are deleted in only one of three tries, so that some remain. The layer behind
            // is never passed, while the one in front can be.
            if (const HSECTION section = anySection(); roll(3) == 0 && section != SECTION_BACKGROUND) {
                kxDrawSectionDelete(surface, section);
            }
        },
        [&] { kxDrawColumn(surface, roll(500), roll(500), roll(2) * 40); },
        [&] {
            if (const HGRIDCOLUMN column = anyColumn()) {
                kxDrawColumnDelete(surface, column, roll(2), nullptr);
            }
        },
        [&] {
            // The target runs from -50 to 449, so some drags end outside the window of 400.
            drag({roll(400), roll(400)}, {roll(500) - 50, roll(500) - 50});
        },
        [&] {
            // Anything may happen while the button is down.
            MousePress(surface, roll(400), roll(400));
            MouseMove(surface, roll(400), roll(400), MK_LBUTTON);
            // Any step can come here, another press or the deletion of the gob being dragged among
            // them. A pick leads back to this entry only one time in 29, so it seldom nests
            // deeply.
            step();
            MouseMove(surface, roll(400), roll(400), MK_LBUTTON);
            MouseRelease(surface, roll(400), roll(400));
        },
        [&] { MouseClick(surface, roll(400), roll(400), MouseButton::Right); },
        [&] { SendMessage(surface, WM_KEYDOWN, static_cast<WPARAM>(VK_LEFT + roll(4)), 1 + roll(5)); },
        [&] { SendMessage(surface, roll(2) ? WM_HSCROLL : WM_VSCROLL, static_cast<WPARAM>(roll(4)), 0); },
        [&] { kxDrawZoom(surface, roll(4) ? 100 : 50 + roll(200)); },
        [&] { roll(2) ? static_cast<void>(kxDrawStartTab(surface, nullptr)) : kxDrawStopTab(surface); },
        [&] { kxDrawSetTabOrder(surface, anyGob(), roll(100)); },
        [&] { PumpMessages(); },
    };
    steps[static_cast<std::size_t>(roll(std::size(steps)))]();
}

// Walks one list of siblings and descends into the members of each gob. A failed ASSERT leaves
// only the current call, so the callers go on and the test's loop is what stops the walk.
void RandomWalk::checkList(const KXDRAW_GOB* first, const KXDRAW_GOB* last, const KXDRAW_GOB* group,
                           std::set<const KXDRAW_GOB*>& seen) {
    const KXDRAW_GOB* before = nullptr;
    for (const KXDRAW_GOB* gob = first; gob; gob = gob->next) {
        // Inserting fails for a gob met before, which catches one that hangs in two lists and also
        // keeps a list that runs in a circle from looping forever.
        ASSERT_TRUE(seen.insert(gob).second);
        ASSERT_EQ(gob->prev, before);
        // Only the outermost list has to be sorted by strictly rising order. Members of a group
        // are exempt.
        ASSERT_TRUE(group || !before || before->order < gob->order);
        ASSERT_EQ(gob->group, group);
        checkList(gob->firstMember, gob->lastMember, gob, seen);
        before = gob;
    }
    // For an empty list both are null, so a last pointer left behind after the final removal is
    // noticed too.
    ASSERT_EQ(last, before);
}

void RandomWalk::check() {
    const ContextRef context(surface);
    std::set<const KXDRAW_GOB*> seen;
    checkList(context->firstGob, context->lastGob, nullptr, seen);

    int owned = 0;
    int onLayer[3] = {};
    const std::set<const KXDRAW_SECTION*> sections(context->sections.begin(), context->sections.end());
    context->gobs.forEach([&](const KXDRAW_GOB& gob) {
        ++owned;
        ++onLayer[static_cast<int>(gob.layer)];
        // A gob may have no section, but it must not point to one that has been deleted.
        EXPECT_TRUE(!gob.section || sections.count(gob.section));
    });
    // The store and the linked lists must hold the same number of gobs. One that was created but
    // never linked, or unlinked but kept, makes the counts differ.
    EXPECT_EQ(owned, static_cast<int>(seen.size()));
    EXPECT_TRUE(std::equal(std::begin(onLayer), std::end(onLayer), context->gobsOnLayer));
    // These pointers outlive single calls, so a deletion has to clear them. Each must be null or
    // lead to a gob that the walk has reached.
    for (const KXDRAW_GOB* gob :
         {context->selection, context->lastHit, context->dragged, context->activeOle}) {
        EXPECT_TRUE(!gob || seen.count(gob));
    }

    // The index finds what a look at every gob would find, in the same order.
    const RECT area{roll(400), roll(400), 400, 400};
    std::vector<KXDRAW_GOB*> expected;
    context->gobs.forEach([&](KXDRAW_GOB& gob) {
        const RECT r = AreaOf(gob);
        // A group with memberHandles is left out and its members count one by one. For any other
        // group it is the reverse: the group itself counts and its members do not.
        const bool standsAlone = !gob.memberHandles && (!gob.group || gob.group->memberHandles);
        // Touching is enough, as the edges belong to both rectangles: a gob that ends at 100 is
        // found by an area that starts at 100.
        if (standsAlone && r.left <= area.right && r.right >= area.left && r.top <= area.bottom &&
            r.bottom >= area.top) {
            expected.push_back(&gob);
        }
    });
    std::ranges::sort(expected, {}, &KXDRAW_GOB::order);
    EXPECT_EQ(context->index.find(area), expected);
}

TEST_F(RandomWalk, KeepsTheRecordsTrue) {
    // An owner that meddles while it is told.
    answer = [&](WORD code) -> LRESULT {
        if (code == KXDN_SELECTED && roll(2)) {
            // Changes the selection while the surface is still reporting it. The roll also ends
            // the chain if highlighting notifies again.
            kxDrawHilite(surface, kxDrawGetGob(surface));
        } else if (roll(20) == 0) {
            // One notification in twenty or so makes a gob vanish, possibly the very one it is
            // about, so the surface may not rely on a gob after asking its owner.
            kxDrawGobDelete(surface, anyGob(), false);
        }
        if (code == KXDN_LASSODONE) {
            kxDrawLasso(surface, false);
        }
        return roll(4) == 0;
    };
    for (int count = 0; count < 6000; ++count) {
        step();
        check();
        // Stops at the first step that breaks something, as later failures would only follow from
        // it. The count tells how far the walk had come.
        ASSERT_FALSE(HasFailure()) << "after step " << count;
    }
    const std::vector<COLORREF> shown = pixels();
    InvalidateRect(surface, nullptr, true);
    // After all these steps, the picture built up by partial repaints must equal one painted from
    // nothing.
    EXPECT_TRUE(pixels() == shown);
}

}  // namespace
