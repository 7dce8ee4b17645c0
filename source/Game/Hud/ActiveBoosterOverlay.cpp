/*
 * Darkens the screen around an armed booster and keeps that picture right when the screen turns.
 * On BoosterInputEnableEvent an overlay lifts its bright drawables in front of the scrim, then
 * cuts out the button and fills the panel; the start or cancelling of the use undoes both through
 * End. Lifting ignores the orientation, while panel and cutout depend on it.
 * SelectedBoosterController remembers the armed booster from the same events, and on a turn it
 * moves button state, panel and cutout from one layout to the other.
 */
#include "Game/Hud/ActiveBoosterOverlay.h"

#include "Game/Events/BoosterEvents.h"

#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Layout/ScreenManager.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Drawing/SpriteRenderer.h"

namespace Tarrowby {

using Norvex::Services;

namespace {

constexpr std::string_view BOARD_OVERLAY_BOOSTER = "Behind_Board_Overlay";

bool IsPortrait() { return Norvex::ServiceRef<Norvex::IScreenManager>()->IsPortrait(); }

}

// --- The overlay ---

void ActiveBoosterOverlay::OnCreated() {
    ShowPanel(false);
    const auto events = Services::Event();
    events->AddEventHandler<BoosterInputEnableEvent>(this, &ActiveBoosterOverlay::OnBoosterInputEnable);
    events->AddEventHandler<BoosterUseStartEvent>(this, &ActiveBoosterOverlay::OnBoosterUseStart);
    events->AddEventHandler<BoosterUseCanceledEvent>(this, &ActiveBoosterOverlay::OnBoosterUseCanceled);
}

void ActiveBoosterOverlay::OnBoosterInputEnable(BoosterInputEnableEvent &event) {
    Lift();
    AddCutoutForBoosterToScrim(event.BoosterId, true);
}

void ActiveBoosterOverlay::OnBoosterUseStart(BoosterUseStartEvent &event) { End(event.BoosterId); }

void ActiveBoosterOverlay::OnBoosterUseCanceled(BoosterUseCanceledEvent &event) { End(event.BoosterId); }

void ActiveBoosterOverlay::End(const std::string &boosterId) {
    PutBack();
    RemoveCutoutForBoosterFromScrim(boosterId, true);
}

// Does nothing for a booster without an entry in displayDatas, or in an overlay for the other
// orientation. With the screen upright, an overlay whose isPortraitLayoutOverlay is false gets the
// event too, but compares true with false and returns before it touches panel or scrim.
void ActiveBoosterOverlay::AddCutoutForBoosterToScrim(std::string_view boosterId, bool showCutoutScrim) {
    const DisplayData *data = Find(boosterId);
    if (!data || IsPortrait() != isPortraitLayoutOverlay)
        return;
    ShowPanel(true);
    boosterIconImage->SetSprite(data->BoosterButton->ActiveBoosterSprite());
    boosterTitleLabel->SetText(Services::Translation()->Translate(data->BoosterTitleKey));
    boosterDescriptionLabel->SetText(Services::Translation()->Translate(data->BoosterDescriptionKey));
    Norvex::CutoutScrim &scrim = cutoutScrimBinding->Instance();
    scrim.AddCutout(data->BoosterButton->BoosterButton());
    if (showCutoutScrim)
        scrim.Show(BOARD_OVERLAY_BOOSTER, 0);
}

// The panel goes before the early return, so it is hidden even if there is no scrim yet. The
// orientation isn't checked here, because after a turn the overlay to be cleared belongs to the
// layout just left.
void ActiveBoosterOverlay::RemoveCutoutForBoosterFromScrim(std::string_view boosterId, bool hideCutoutScrim) {
    ShowPanel(false);
    if (!cutoutScrimBinding->HasInstance())
        return;
    Norvex::CutoutScrim &scrim = cutoutScrimBinding->Instance();
    if (const DisplayData *data = Find(boosterId))
        scrim.RemoveCutout(data->BoosterButton->BoosterButton());
    if (hideCutoutScrim)
        scrim.Hide();
}

// Shows or hides the panel. While it is shown, what it covers cannot be touched.
void ActiveBoosterOverlay::ShowPanel(bool isShown) {
    canvasGroup->SetAlpha(isShown ? 1 : 0);
    canvasGroup->SetBlocksRaycasts(isShown);
}

// Calls PutBack first, so that arming a second booster without an end in between doesn't save the
// raised layer as the usual one. For a drawable on layer 3 that was raised to 7, a second entry
// would hold 7, and putting back 3 and then 7 would leave it raised.
void ActiveBoosterOverlay::Lift() {
    PutBack();
    for (const Ref<Canvas> &canvas : canvasesToUpdate)
        Lift(canvas.Get(), canvasesUpdateSortingLayerName);
    for (const Ref<Transform> &mount : goalMountTransforms) {
        // Goals on inactive mounts are passed over, and a null sprite is ignored by the other
        // Lift.
        if (mount->Host()->IsActiveInHierarchy())
            Lift(mount->GetComponentInChildren<SpriteRenderer>(), goalSpritesUpdateSortingLayerName);
    }
    // These targets report their original layer themselves, so a flag is enough and no entries go
    // into lifted.
    areTargetsLifted = !targetSortingLayerName.empty();
    for (const auto &target : sortingLayerTargets) {
        if (target && areTargetsLifted)
            target->SetSortingLayerName(targetSortingLayerName);
    }
}

void ActiveBoosterOverlay::Lift(Drawable *drawable, const std::string &sortingLayer) {
    if (!drawable || sortingLayer.empty())
        return;
    lifted.push_back({drawable, drawable->SortingLayer()});
    drawable->SetSortingLayer(sortingLayer);
}

void ActiveBoosterOverlay::PutBack() {
    // Taking the list out empties it in the same step, so a second PutBack without a Lift in
    // between changes nothing.
    for (const Lifted &entry : std::exchange(lifted, {})) {
        if (entry.drawable)
            entry.drawable->SetSortingLayer(entry.sortingLayer);
    }
    for (const auto &target : sortingLayerTargets) {
        if (target && areTargetsLifted)
            target->SetSortingLayerName(target->OriginalSortingLayer());
    }
    areTargetsLifted = false;
}

// The result points into displayDatas and holds as long as that vector isn't changed. Null means
// that no button there has this name.
const ActiveBoosterOverlay::DisplayData *ActiveBoosterOverlay::Find(std::string_view boosterId) const {
    const auto found = std::find_if(displayDatas.begin(), displayDatas.end(), [&](const DisplayData &data) {
        return data.BoosterButton->BoosterName() == boosterId;
    });
    return found == displayDatas.end() ? nullptr : &*found;
}

// --- When the screen is turned ---

void SelectedBoosterController::OnCreated() {
    const auto events = Services::Event();
    events->AddEventHandler<Norvex::ScreenOrientationChangeEvent>(
        this, &SelectedBoosterController::OnScreenOrientationChanged);
    events->AddEventHandler<BoosterInputEnableEvent>(this, &SelectedBoosterController::OnBoosterInputEnable);
    events->AddEventHandler<BoosterUseCanceledEvent>(this, &SelectedBoosterController::Forget);
    events->AddEventHandler<BoosterUseStartEvent>(this, &SelectedBoosterController::Forget);
}

void SelectedBoosterController::OnBoosterInputEnable(BoosterInputEnableEvent &event) {
    currentBoosterSelection = event.BoosterId;
}

void SelectedBoosterController::OnScreenOrientationChanged() {
    if (currentBoosterSelection.empty())
        return;
    // IsPortrait already has to give the new orientation here. After a turn from portrait to
    // landscape it is false, so from is portrait and to is landscape. AddCutoutForBoosterToScrim
    // relies on the new value as well, or it would return early.
    const Layout &from = IsPortrait() ? landscape : portrait;
    const Layout &to = IsPortrait() ? portrait : landscape;
    if (InLevelBoosterButton *button = from.Find(currentBoosterSelection))
        button->ToggleBoosterButtonOff(false);
    // With false, the scrim is neither hidden nor shown again during the change. The lifted
    // drawables stay as they are too, since an overlay lifts its own at arming, whatever the
    // orientation.
    from.overlay->RemoveCutoutForBoosterFromScrim(currentBoosterSelection, false);
    if (InLevelBoosterButton *button = to.Find(currentBoosterSelection))
        button->ToggleBoosterButtonOn(false);
    to.overlay->AddCutoutForBoosterToScrim(currentBoosterSelection, false);
}

InLevelBoosterButton *SelectedBoosterController::Layout::Find(std::string_view boosterName) const {
    const auto found = std::find_if(buttons.begin(), buttons.end(), [&](const Ref<InLevelBoosterButton> &button) {
        return button->BoosterName() == boosterName;
    });
    return found == buttons.end() ? nullptr : found->Get();
}

// --- Descriptions ---

void ActiveBoosterOverlay::DisplayData::Describe(TypeDescription<DisplayData> type) {
    type.Fields<&DisplayData::BoosterButton, &DisplayData::BoosterTitleKey, &DisplayData::BoosterDescriptionKey>();
}
void ActiveBoosterOverlay::Describe(TypeDescription<ActiveBoosterOverlay> type) {
    using Self = ActiveBoosterOverlay;
    // The working state in lifted and areTargetsLifted stays out of the description. The two Field
    // calls give names that differ from those of the members.
    type.Base<Component>()
        .Fields<&Self::canvasGroup, &Self::boosterIconImage, &Self::boosterTitleLabel, &Self::boosterDescriptionLabel,
                &Self::displayDatas, &Self::cutoutScrimBinding, &Self::canvasesToUpdate,
                &Self::canvasesUpdateSortingLayerName, &Self::goalMountTransforms,
                &Self::goalSpritesUpdateSortingLayerName>()
        .Field<&Self::sortingLayerTargets>("activeBoosterOverlaySortingLayerTargetComponents")
        .Field<&Self::targetSortingLayerName>("activeBoosterOverlaySortingLayerTargetSortingLayerName")
        .Fields<&Self::isPortraitLayoutOverlay>();
}
void SelectedBoosterController::Layout::Describe(TypeDescription<Layout> type) {
    type.Fields<&Layout::buttons, &Layout::overlay>();
}
void SelectedBoosterController::Describe(TypeDescription<SelectedBoosterController> type) {
    type.Base<Component>().Fields<&SelectedBoosterController::portrait, &SelectedBoosterController::landscape>();
}
DESCRIBED_TYPE(ActiveBoosterOverlay, "Tarrowby.UI.ActiveBoosterOverlay")
DESCRIBED_TYPE(SelectedBoosterController, "Tarrowby.UI.Components.SelectedBoosterController")

}
