/*
 * Shows break views as a block loses hit points, and resets parts of a block view when it gets its
 * next block. BreakViewSwitcher keeps an index that is one less than the hit points left:
 * InitialSetup sets it, Set and Next move it, and ShowBreakBlockView turns it into a view, or into
 * none when it is out of range. The switcher holds at most one view, because Show disposes of the
 * old one first. SortingLayerToggle relies on OnCreated having stored the original layer before
 * setup or a toggle compares against it.
 */
#include "Game/Prototypes/BlockViewParts.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"
#include "SecondEngine/Events/Handlers.h"

namespace Tarrowby {

using PuzzleGame::BlockViewComponent;
using PuzzleGame::Handlers;

void BreakViewSwitcher::BreakViewEntry::Describe(TypeDescription<BreakViewEntry> type) {
    type.Fields<&BreakViewEntry::viewPrototype, &BreakViewEntry::durationSec>();
}
void BreakViewSwitcher::Describe(TypeDescription<BreakViewSwitcher> type) {
    using Self = BreakViewSwitcher;
    // Set is overloaded, so the cast picks the version with one parameter, which shows the view on
    // a change.
    type.Base<BlockViewComponent>()
        .Fields<&Self::breakViews, &Self::hitPointsTrait>()
        .Method<static_cast<void (Self::*)(int32_t)>(&Self::Set)>("Set")
        .Methods<&Self::Next, &Self::ShowBreakBlockView, &Self::Dispose>();
}
DESCRIBED_TYPE(BreakViewSwitcher, "Tarrowby.BreakViewSwitcher")
void ResetSprite::Describe(TypeDescription<ResetSprite> type) {
    type.Base<BlockViewComponent>().Fields<&ResetSprite::rend>();
}
DESCRIBED_TYPE(ResetSprite, "Tarrowby.ResetSprite")
void SetComponentEnabled::Describe(TypeDescription<SetComponentEnabled> type) {
    type.Base<BlockViewComponent>().Fields<&SetComponentEnabled::target, &SetComponentEnabled::isEnabled>();
}
DESCRIBED_TYPE(SetComponentEnabled, "Tarrowby.SetComponentEnabled")
void SetSceneObjectActive::Describe(TypeDescription<SetSceneObjectActive> type) {
    type.Base<BlockViewComponent>().Fields<&SetSceneObjectActive::target, &SetSceneObjectActive::active>();
}
DESCRIBED_TYPE(SetSceneObjectActive, "Tarrowby.SetSceneObjectActive")
void SortingLayerToggle::Describe(TypeDescription<SortingLayerToggle> type) {
    type.Base<BlockViewComponent>()
        .Fields<&SortingLayerToggle::rend, &SortingLayerToggle::sortingLayer>()
        .Methods<&SortingLayerToggle::OnToggle>();
}
DESCRIBED_TYPE(SortingLayerToggle, "Tarrowby.SortingLayerToggle")

// --- The views of hits ---

void BreakViewSwitcher::InitialSetup(const PuzzleGame::Block &block) {
    // With 3 hit points the index becomes 2 and nothing is shown yet; the first Next lowers it to
    // 1 and shows the second entry. An empty block leaves the index as it was.
    if (block)
        currentIndex = block.GetTraitValue(hitPointsTrait) - 1;
}

void BreakViewSwitcher::Set(int32_t index, bool show) {
    // The new index is stored even if show is false; setting the same index again does not restart
    // the view.
    if (std::exchange(currentIndex, index) != index && show)
        ShowBreakBlockView();
}

void BreakViewSwitcher::Next() {
    --currentIndex;
    ShowBreakBlockView();
}

void BreakViewSwitcher::ShowBreakBlockView() {
    // After the last hit the index is -1, which lands in the else branch and removes the view of
    // the hit before.
    if (currentIndex >= 0 && currentIndex < std::ssize(breakViews))
        Show(breakViews[size_t(currentIndex)]);
    else
        Dispose();
}

void BreakViewSwitcher::Show(const BreakViewEntry &entry) {
    // The old timer has to end before a new view is stored, or it would discard that view too
    // early.
    disposeRoutine.Stop();
    Dispose();
    if (!entry.viewPrototype)
        return;
    Transform &place = *GetTransform();
    view = Instantiate(entry.viewPrototype, &place);
    // Moves the view two levels up, out of this object's own hierarchy. Without a grandparent it
    // stays a child of this object.
    if (Transform *parent = place.Parent(); parent && parent->Parent())
        view->GetTransform()->SetParent(parent->Parent());
    // Without a duration the view itself reports its end and triggers Dispose, so no timer is
    // started.
    if (entry.durationSec < 1e-6f)
        return view->Show(Action(this, &BreakViewSwitcher::Dispose));
    view->Show();
    disposeRoutine = StartRoutine(DisposeAfter(entry.durationSec));
}

Routine BreakViewSwitcher::DisposeAfter(float seconds) {
    co_await WaitForSeconds(seconds);
    Dispose();
}

void BreakViewSwitcher::Dispose() {
    disposeRoutine = nullptr;
    // The field is emptied before Discard, so a repeated call finds null and does nothing.
    if (const Ref<Norvex::View> shown = std::exchange(view, nullptr))
        shown->Discard();
}

// --- Switching parts on ---

void SetComponentEnabled::InitialSetup(const PuzzleGame::Block &) {
    if (target)
        target->SetEnabled(isEnabled);
}

void SetSceneObjectActive::InitialSetup(const PuzzleGame::Block &) {
    if (target)
        target->SetActive(active);
}

void SortingLayerToggle::InitialSetup(const PuzzleGame::Block &) {
    if (rend->SortingLayer() != originalLayer)
        rend->SetSortingLayer(originalLayer);
}

void SortingLayerToggle::OnToggle() {
    // Any layer other than the original counts as toggled and leads back: with original 0 and
    // sortingLayer 5, calls give 5, 0, 5.
    rend->SetSortingLayer(rend->SortingLayer() == originalLayer ? sortingLayer.number : originalLayer);
}

}
