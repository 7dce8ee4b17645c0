/*
 * Decides what is seen behind a level: the background of one world, tinted by difficulty, or in
 * its place one supplied by a live event. Bind picks the event, and its object is loaded, created
 * and bound to the event's model later, when the load completes. The id in eventToBind ties these
 * steps together: a load whose id no longer matches is dropped, and clearing it cancels what is
 * pending. Two smaller components only show or hide their part according to the world.
 */
#include "Game/Hud/Skins/LevelBackground.h"

#include "Game/EventKit/Level/IEventLevelCanvasBgUiSkinComponent.h"
#include "Game/Player/ILevelProgression.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/Priority.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/RectTransform.h"

namespace Tarrowby {

using Norvex::IEventModel;
using Norvex::ServiceRef;

namespace {

int32_t WorldOfBackground() { return ServiceRef<ILevelProgressionManager>()->Type(); }

// Holds copies and no pointer to the model, as the event may end while its background loads.
struct EventBackground {
    std::string eventId;
    int32_t priority;
    WeakReference background;
};

// The lowest priority number wins, and among equals the first in the list: of 5, 2 and 2, the
// second event is taken. Inactive events are passed over.
std::optional<EventBackground> FirstEventBackground() {
    const ServiceRef<Norvex::IEventModelManager> events;
    if (!events)
        return {};
    std::optional<EventBackground> first;
    for (IEventModel *model : events->AllEvents()) {
        const auto *skin = model->IsActive() ? model->Find<IEventLevelCanvasBgUiSkinComponent>() : nullptr;
        const auto background = skin ? skin->TryGetLevelCanvasBgSceneObjectWeakRef() : std::nullopt;
        const auto *order = model->Find<Norvex::IPriority>();
        // An event without a priority counts as 0, ahead of all with a positive number.
        const int32_t priority = order ? order->Priority() : 0;
        if (background && (!first || priority < first->priority))
            first = {model->Id(), priority, *background};
    }
    return first;
}

}

void LevelCanvasBgUISkin::Bind() {
    const bool isItsWorld = WorldOfBackground() == requiredWorldType;
    // Hidden by alpha, so the object itself stays active and can be bound again in its own world.
    canvasGroup->SetAlpha(isItsWorld ? 1 : 0);
    // A true result means that the event's background is shown or on its way, so the tint is
    // skipped.
    if (!isItsWorld || (loadEventBackgroundGO && TryLoadEventBackground()))
        return;
    // Clears what is left of an event that no longer supplies a background.
    RemoveEventBackground();
    ColorUIDifficultySkinComponent::Bind();
}

void LevelCanvasBgUISkin::Unbind() {
    RemoveEventBackground();
    ColorUIDifficultySkinComponent::Unbind();
}

bool LevelCanvasBgUISkin::TryLoadEventBackground() {
    const std::optional<EventBackground> first = FirstEventBackground();
    // An empty reference also falls back to the tinted background; no other event is tried.
    if (!first || first->background.IsEmpty())
        return false;
    // Keeps a background that is already shown: the screen is bound again whenever a popup over it closes.
    if (eventToBind == first->eventId)
        return true;
    RemoveEventBackground();
    // Set before the load starts, since the callback compares its own id with it.
    eventToBind = first->eventId;
    const auto show = [this, id = first->eventId](const Ref<SceneObject> &loaded) {
        ShowEventBackground(loaded.Get(), id);
    };
    Norvex::Services::Asset()->Load<SceneObject>(first->background)->WithValue({this, show});
    return true;
}

void LevelCanvasBgUISkin::ShowEventBackground(const SceneObject *background, const std::string &eventId) {
    // Stops if nothing was loaded, if another event was chosen or Unbind ran meanwhile, or if the
    // background exists. The last case arises when a skin is unbound and bound again during a
    // load: both loads carry the same id, and only the first may create an object.
    if (!background || eventToBind != eventId || instantiatedGameBackgroundGO)
        return;
    // Looked up again by id, as the event may have gone during the load.
    IEventModel *model = ServiceRef<Norvex::IEventModelManager>()->GetEventById(eventId);
    if (!model)
        return;
    instantiatedGameBackgroundGO = Instantiate(background, backgroundGOParentRect.Get());
    abstractEventBindableComponent =
        instantiatedGameBackgroundGO->GetComponent<Norvex::BindableModelComponent<IEventModel *>>();
    // A background without this component is still shown, just without data from the event.
    if (!abstractEventBindableComponent)
        return;
    // The model has to be in place before Bind uses it.
    abstractEventBindableComponent->Setup(model);
    abstractEventBindableComponent->Bind();
}

void LevelCanvasBgUISkin::RemoveEventBackground() {
    // From here on, no pending load matches, so none can bring the background back.
    eventToBind.reset();
    // Unbinds before the object is destroyed. Each exchange empties its member first, so a second
    // call finds nothing to do.
    if (const auto bound = std::exchange(abstractEventBindableComponent, nullptr))
        bound->Unbind();
    if (const auto background = std::exchange(instantiatedGameBackgroundGO, nullptr))
        Destroy(background);
}

void LevelBackgroundClouds::Bind() { Host()->SetActive(WorldOfBackground() != WorldType::TIER_CHALLENGE); }

void LevelCanvasWorldTypeValidator::Bind() {
    // An empty list hides the canvas in every world.
    canvasGroup->SetAlpha(std::ranges::count(validWorldTypes, WorldOfBackground()) > 0 ? 1 : 0);
}

void LevelCanvasBgUISkinContainer::Describe(TypeDescription<LevelCanvasBgUISkinContainer> type) {
    type.Base<AbstractComponentBinder>();
}
// This name has no UI.Components part, unlike those below.
DESCRIBED_TYPE(LevelCanvasBgUISkinContainer, "Tarrowby.LevelCanvasBgUISkinContainer")
void LevelCanvasBgUISkin::Describe(TypeDescription<LevelCanvasBgUISkin> type) {
    // The image and its colour element come from the base type's description.
    type.Base<ColorUIDifficultySkinComponent>()
        .Fields<&LevelCanvasBgUISkin::requiredWorldType, &LevelCanvasBgUISkin::canvasGroup,
                &LevelCanvasBgUISkin::loadEventBackgroundGO, &LevelCanvasBgUISkin::backgroundGOParentRect>();
}
DESCRIBED_TYPE(LevelCanvasBgUISkin, "Tarrowby.UI.Components.LevelCanvasBgUISkin")
void LevelBackgroundClouds::Describe(TypeDescription<LevelBackgroundClouds> type) {
    type.Base<AbstractBindableComponent>();
}
DESCRIBED_TYPE(LevelBackgroundClouds, "Tarrowby.UI.Components.LevelBackgroundClouds")
void LevelCanvasWorldTypeValidator::Describe(TypeDescription<LevelCanvasWorldTypeValidator> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&LevelCanvasWorldTypeValidator::validWorldTypes, &LevelCanvasWorldTypeValidator::canvasGroup>();
}
DESCRIBED_TYPE(LevelCanvasWorldTypeValidator, "Tarrowby.UI.Components.LevelCanvasWorldTypeValidator")

}
