/*
 * Shows effects on play buttons and around the level and the map while the portal is visually
 * open. Bind subscribes an effect to the portals' state changes, and ShouldBeDisplayed combines
 * that state with FitsHere, the test for the player's current world. TurnOn makes the picture from
 * a template in the event's assets, and InstanceOf keeps it, so turning on again during the same
 * event reuses it. Frames are also stretched to the corners of their area, again after a rotation.
 * The PLAY_BUTTON lines pair a form of play button with the asset field that holds its template.
 */
#include "Game/LiveEvents/NewMechanicsReveal/PortalEffects.h"

#include "Game/EventKit/EventValidators.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Drawing/Spline.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using Norvex::Services;
using PlayButtonEffect = AbstractNewMechanicsRevealUiBindablePlayButtonEffect;
using LevelFrameEffect = NewMechanicsRevealUiBindableInGameOverlayEffect;
using MapFrameEffect = NewMechanicsRevealUiBindableMapOverlayEffect;

// Null if there is no user or the user lacks the component. The callers treat null differently:
// PlayButtonEffect with All stays hidden, LevelFrameEffect is shown.
static const ILevelProgressionManager *ProgressionOfPlayer() {
    const Norvex::ServiceRef<User> user;
    return user ? user->GetComponent<ILevelProgressionManager>() : nullptr;
}

SceneObject &NewMechanicsRevealDynamicTemplate::GetInstanceOrInstantiate(const std::string &eventId,
                                                                         const SceneObject &model, Transform &parent) {
    // Compares the event's id but not `model`, so a second model passed for the same event still
    // gets the first one's instance. An effect therefore has to stay with one template per event.
    if (!templateInstance || templateEventId != eventId) {
        if (templateInstance)
            templateInstance->SetActive(false);
        // The old instance is already inactive here, so it can't be seen beside the new one, even
        // if its destruction takes effect later.
        Destroy(templateInstance);
        templateInstance = Instantiate(&model, &parent);
        templateEventId = eventId;
    }
    return *templateInstance;
}

void NewMechanicsRevealPlayButtonVFX::Bind() const {
    if (renderToSprite)
        renderToSprite->Bind();
}

void NewMechanicsRevealPlayButtonVFX::Unbind() const {
    if (renderToSprite)
        renderToSprite->Unbind();
}

// --- All effects ---

// Listens to all events with a portal, since by the time a portal opens, another event may be running than now.
void PortalEffect::Bind() {
    // Drops earlier subscriptions, so that binding twice doesn't raise the update twice. The
    // qualified name keeps the call from reaching the overrides, which would also unbind the play
    // button's VFX.
    PortalEffect::Unbind();
    for (auto *portal : FindEvents<INewMechanicsRevealQuestModel>())
        portal->PortalVisualStateChanged.Add(Action(this, &PortalEffect::RaiseUpdateDisplayValue));
}

void PortalEffect::Unbind() {
    // Builds the Action anew, so removal depends on it comparing equal to the one added in Bind,
    // by object and method.
    for (auto *portal : FindEvents<INewMechanicsRevealQuestModel>())
        portal->PortalVisualStateChanged.Remove(Action(this, &PortalEffect::RaiseUpdateDisplayValue));
}

// The order matters: the overrides of FitsHere use Portal() without a check, so they may run only
// after the first two tests have passed.
bool PortalEffect::ShouldBeDisplayed() const { return Portal() && Portal()->IsPortalVisuallyOpen() && FitsHere(); }

const SceneObject *PortalEffect::TemplateIn(TemplateField field) const {
    return Portal() ? (Portal()->Assets().*field).Get() : nullptr;
}

// `model` comes from TemplateIn, which returns null without a portal. The test of `model` thus
// also protects the call on Portal() behind it, and has to stay first.
SceneObject *PortalEffect::InstanceOf(const SceneObject *model) {
    if (!model || !Portal()->IsActive())
        return nullptr;
    return &newMechanicsRevealDynamicTemplate.GetInstanceOrInstantiate(Portal()->Id(), *model, *GetTransform());
}

// --- Play buttons ---

void PortalPlayButtonEffect::Bind() {
    // The VFX is null until a template has been instantiated. A new instance binds itself in
    // OnCreated, so this call is for an instance that outlived an earlier Unbind.
    PortalEffect::Bind();
    if (newMechanicsRevealPlayButtonVFX)
        newMechanicsRevealPlayButtonVFX->Bind();
}

void PortalPlayButtonEffect::Unbind() {
    PortalEffect::Unbind();
    if (newMechanicsRevealPlayButtonVFX)
        newMechanicsRevealPlayButtonVFX->Unbind();
}

bool PortalPlayButtonEffect::InstantiateVfxTemplate() {
    const SceneObject *instance = InstanceOf(GetTemplate());
    // An instance without this component still counts as success. The reference is then null, and
    // Bind and Unbind skip it.
    if (instance)
        newMechanicsRevealPlayButtonVFX = instance->GetComponent<NewMechanicsRevealPlayButtonVFX>();
    return instance != nullptr;
}

void SimplePortalPlayButtonEffect::TurnOn() {
    // Once this has succeeded, the template isn't looked up again, even for another event. After a
    // failure the flag stays false, and the next TurnOn tries again.
    hasInstantiatedVfxTemplate = hasInstantiatedVfxTemplate || InstantiateVfxTemplate();
    PortalPlayButtonEffect::TurnOn();
}

void PlayButtonEffect::Bind() {
    PortalPlayButtonEffect::Bind();
    // Kept for Report, so the log names the event from the time of binding, which may differ from
    // the one running when the message is written.
    bindEventId = Portal() ? Portal()->Id() : "bind-null";
}

// DefaultContentOnly always fits, and SideContentOnly fits if the event allows side content. All
// depends on where the player is: with an event that doesn't allow side content, the effect shows
// in the main world and is hidden while side content is active.
bool PlayButtonEffect::FitsHere() const {
    const bool isAllowed = Portal()->AllowInSideContent();
    if (displayingPlaces != DisplayingPlaces::All)
        return displayingPlaces == DisplayingPlaces::DefaultContentOnly || isAllowed;
    const ILevelProgressionManager *progression = ProgressionOfPlayer();
    return progression && (isAllowed || !progression->IsSideContentActive());
}

void PlayButtonEffect::TurnOn() {
    TryInstantiateVfxTemplate();
    PortalPlayButtonEffect::TurnOn();
}

// An active event must yield an instance, or the lack is logged. An inactive one that isn't
// pre-warmed yet is waited for. If it is pre-warmed but still inactive, nothing is made or logged,
// and a later TurnOn tries again.
void PlayButtonEffect::TryInstantiateVfxTemplate() {
    if (!Portal())
        return Report("model");
    if (Portal()->IsActive()) {
        if (!InstantiateVfxTemplate())
            Report("template");
    } else if (!Portal()->IsPreWarmed())
        handlers.Add<PreWarmingFinishedEvent>(this, &PlayButtonEffect::OnPreWarmingFinished);
}

void PlayButtonEffect::OnPreWarmingFinished(PreWarmingFinishedEvent &event) {
    if (!dynamic_cast<INewMechanicsRevealQuestModel *>(event.EventModel))
        return;
    // Removed before the retry, because the retry may subscribe again if the portal still isn't
    // ready. Removing afterwards would drop that new subscription.
    handlers.Remove();
    TryInstantiateVfxTemplate();
}

void PlayButtonEffect::Report(std::string_view what) const {
    Services::GetLogger(Type::OfObject(*this))
        .Error("The portal's effect has no {0}. Context: {1}, event: {2}", what, debugContext, bindEventId);
}

// --- Frames ---

void PortalFrameEffect::Bind() {
    PortalEffect::Bind();
    handlers.Add<Norvex::ScreenOrientationChangeEvent>(this, &PortalFrameEffect::OnScreenOrientationChange);
}

void PortalFrameEffect::Unbind() {
    PortalEffect::Unbind();
    handlers.Remove();
}

void PortalFrameEffect::TurnOn() {
    // Activates the frame first, because ScreenAdjust only finds the parts of an active one.
    isOn = true;
    PortalEffect::TurnOn();
    // Runs on each TurnOn, even when the frame already exists, because rotations are ignored while
    // the effect is off and the knots may be out of date.
    if (MakeFrame())
        ScreenAdjust();
}

void PortalFrameEffect::TurnOff() {
    isOn = false;
    PortalEffect::TurnOff();
}

void PortalFrameEffect::OnScreenOrientationChange() {
    // Waits a frame, so that the corners are read after the layout has had time to follow the new
    // orientation.
    if (isOn && newMechanicsRevealDynamicTemplate.HasTemplateInstance())
        Services::Async()->OnNextFrame(Delegate(this, &PortalFrameEffect::ScreenAdjust));
}

void PortalFrameEffect::ScreenAdjust() {
    auto *band = GetComponentInChildren<SplineExtrude>();
    auto *spline = GetComponentInChildren<SplineContainer>();
    const auto *area = GetComponent<RectTransform>();
    // The loop below writes knots 0 to 3, one for each corner, so a spline with fewer than four is
    // left alone.
    if (!band || !spline || !area || spline->Knots().size() < 4)
        return;
    // Rebuilding is switched on just for these edits, so that the band follows the moved knots,
    // and off again afterwards.
    band->SetRebuildsOnSplineChange(true);
    const std::array<Vector3, 4> corners = area->WorldCorners();
    for (size_t i = 0; i < corners.size(); ++i) {
        // Edits a copy and changes just the position, which keeps the knot's other settings. The
        // corners are in world space and have to be converted to the spline's own space first.
        SplineKnot knot = spline->Knots()[i];
        knot.position = spline->GetTransform()->InverseTransformPoint(corners[i]);
        spline->SetKnot(i, knot);
    }
    band->SetRebuildsOnSplineChange(false);
}

bool LevelFrameEffect::FitsHere() const {
    const ILevelProgressionManager *progression = ProgressionOfPlayer();
    // Hidden only if the event doesn't allow side content and the player is known to be in it.
    // Without progression data the frame is shown.
    return Portal()->AllowInSideContent() || !progression || !progression->IsSideContentActive();
}

bool LevelFrameEffect::MakeFrame() {
    const SceneObject *instance = InstanceOf(TemplateIn(&NewMechanicsAssets::InGameOpenPortalOverlayVfxTemplate));
    const auto *vfx = instance ? instance->GetComponent<NewMechanicsRevealInGamePortalOverlayVFX>() : nullptr;
    // Remembers the sorting layer of a new portal frame, before SetSortingLayerName changes it.
    if (vfx && vfx->sortingGroup && vfx->sortingGroup != frame) {
        frame = vfx->sortingGroup;
        originalSortingLayer = frame->SortingLayerName();
        // Applies a layer that was requested before this frame existed. The argument is
        // currentSortingLayer itself, so the assignment inside changes nothing.
        SetSortingLayerName(currentSortingLayer);
    }
    return instance != nullptr;
}

// An empty name brings back the frame's original layer. Without a frame the name is just stored,
// and MakeFrame applies it later.
void LevelFrameEffect::SetSortingLayerName(const std::string &name) {
    currentSortingLayer = name;
    if (frame)
        frame->SetSortingLayer(name.empty() ? originalSortingLayer : name);
}

bool MapFrameEffect::MakeFrame() {
    const SceneObject *instance = InstanceOf(TemplateIn(&NewMechanicsAssets::MapOpenPortalOverlayVfxTemplate));
    // A template without a sorting group keeps its own layer. It still counts as a frame, so
    // ScreenAdjust runs for it.
    if (SortingGroup *group = instance ? instance->GetComponent<SortingGroup>() : nullptr)
        group->SetSortingLayer(sortingLayer.number);
    return instance != nullptr;
}

// --- Descriptions ---

void NewMechanicsRevealPlayButtonVFX::Describe(TypeDescription<NewMechanicsRevealPlayButtonVFX> type) {
    type.Base<Component>().Fields<&NewMechanicsRevealPlayButtonVFX::renderToSprite>();
}
void NewMechanicsRevealInGamePortalOverlayVFX::Describe(
    TypeDescription<NewMechanicsRevealInGamePortalOverlayVFX> type) {
    type.Base<Component>().Fields<&NewMechanicsRevealInGamePortalOverlayVFX::sortingGroup>();
}
void PlayButtonEffect::Describe(TypeDescription<PlayButtonEffect> type) {
    // Names UiBindableEffect as the base, which leaves the portal classes in between out of the
    // description. Their members aren't described either.
    type.Base<UiBindableEffect>().Fields<&PlayButtonEffect::debugContext, &PlayButtonEffect::displayingPlaces>();
}
void SimplePortalPlayButtonEffect::Describe(TypeDescription<SimplePortalPlayButtonEffect> type) {
    type.Base<UiBindableEffect>();
}
void LevelFrameEffect::Describe(TypeDescription<LevelFrameEffect> type) {
    type.Base<UiBindableEffect>().Interface<IActiveBoosterOverlaySortingLayerTarget>();
}
void MapFrameEffect::Describe(TypeDescription<MapFrameEffect> type) {
    type.Base<UiBindableEffect>().Fields<&MapFrameEffect::isSideContent, &MapFrameEffect::sortingLayer>();
}
// The names are separate strings, so renaming an enumerator in C++ doesn't change them.
DESCRIBED_ENUM(PlayButtonEffect::DisplayingPlaces, "Tarrowby.DisplayingPlaces",
               {"DefaultContentOnly", PlayButtonEffect::DisplayingPlaces::DefaultContentOnly},
               {"SideContentOnly", PlayButtonEffect::DisplayingPlaces::SideContentOnly},
               {"All", PlayButtonEffect::DisplayingPlaces::All})
DESCRIBED_TYPE(NewMechanicsRevealPlayButtonVFX, "Tarrowby.NewMechanicsRevealPlayButtonVFX")
DESCRIBED_TYPE(NewMechanicsRevealInGamePortalOverlayVFX, "Tarrowby.NewMechanicsRevealInGamePortalOverlayVFX")
DESCRIBED_TYPE(LevelFrameEffect, "Tarrowby.NewMechanicsRevealUiBindableInGameOverlayEffect")
DESCRIBED_TYPE(MapFrameEffect, "Tarrowby.NewMechanicsRevealUiBindableMapOverlayEffect")

#define PLAY_BUTTON(Name, Form, field)                                                                                 \
    using Name = PortalPlayButtonEffectOf<Form, &NewMechanicsAssets::field>;                                           \
    DESCRIBED_TYPE(Name, "Tarrowby." #Name)
PLAY_BUTTON(NewMechanicsRevealUiBindablePlayButtonEffectMap, PlayButtonEffect, MapPlayButtonVfxTemplate)
PLAY_BUTTON(NewMechanicsRevealUiBindablePlayButtonEffectPreLevel, PlayButtonEffect, PreLevelPlayButtonVfxTemplate)
PLAY_BUTTON(NewMechanicsRevealUiBindablePlayButtonEffectProgressPopup, PlayButtonEffect,
            ProgressPopupPlayButtonVfxTemplate)
PLAY_BUTTON(NewMechanicsRevealUiBindablePlayButtonEffectWinLevel, PlayButtonEffect,
            ProgressPopupContinueButtonVfxTemplate)
PLAY_BUTTON(NewMechanicsRevealUiBindablePlayButtonEffectSmallAd, PlayButtonEffect, PortalSmallAdTemplate)
PLAY_BUTTON(NewMechanicsRevealUiBindablePlayButtonEffectTierChallenge, PlayButtonEffect, PortalTierChallengeTemplate)
PLAY_BUTTON(NewMechanicsRevealUiBindableMapPlayButtonEffect, SimplePortalPlayButtonEffect, MapPlayButtonVfxTemplate)
PLAY_BUTTON(NewMechanicsRevealUiBindablePreLevelPlayButtonEffect, SimplePortalPlayButtonEffect,
            PreLevelPlayButtonVfxTemplate)
#undef PLAY_BUTTON

}
