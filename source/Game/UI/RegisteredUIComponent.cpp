/*
 * Puts a component into the registry of the user interface under a key and a screen orientation,
 * so that other code can find it there. OnCreated registers it if registerOnAwake is set;
 * otherwise Register must be called. When the object is destroyed, the entry is removed only if it
 * still holds this component, so an object that came second for a key doesn't remove the first
 * one's entry.
 */
#include "Game/UI/RegisteredUIComponent.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::UIComponentRegistry;

// Null if the game runs without screens.
static UIComponentRegistry *Registry() {
    const Norvex::ServiceRef<Norvex::IUserInterfaceService> uiService;
    return uiService ? &uiService->ComponentRegistry() : nullptr;
}

void RegisteredUIComponent::OnCreated() {
    if (registerOnAwake)
        Register(orientation);
}

void RegisteredUIComponent::Register(ScreenOrientation newOrientation) {
    UIComponentRegistry *registry = Registry();
    // Without a registry, the stored orientation stays unchanged too.
    if (!registry)
        return;
    // The old entry must go before the orientation changes, since it is filed under the old one.
    UnRegister(orientation);
    orientation = newOrientation;
    // If the key is taken, the new orientation is still stored, but the component stays
    // unregistered until a later Register finds the key free.
    if (!registry->Has(orientation, key))
        registry->Register(*component, orientation, key);
}

void RegisteredUIComponent::UnRegister(ScreenOrientation from) {
    UIComponentRegistry *registry = Registry();
    if (registry && registry->Get(from, key) == component)
        registry->Unregister(orientation, key);
}

void RegisteredUIComponent::Describe(TypeDescription<RegisteredUIComponent> type) {
    using Self = RegisteredUIComponent;
    type.Base<Component>().Fields<&Self::component, &Self::orientation, &Self::registerOnAwake, &Self::key>();
}
DESCRIBED_TYPE(RegisteredUIComponent, "Tarrowby.RegisteredUIComponent")

#define KEY(name) {#name, UIComponentRegistryKey::name}
DESCRIBED_ENUM(UIComponentRegistryKey::Id, "Tarrowby.UIComponentRegistryKey", KEY(ConsumerTweener), KEY(GoalViewSet),
               KEY(InLevelBoosterContainer), KEY(PreGameBoosterTweener), KEY(IslandPaginator), KEY(Island),
               KEY(BoardContainer), KEY(BoardOverlay), KEY(PetContainer), KEY(GameControllerAnimator),
               KEY(InLevelSettingsMenu), KEY(InLevelCollectionShelf), KEY(LevelView), KEY(BoardSetView), KEY(BoardView),
               KEY(PlayButton), KEY(BattlePassBadge), KEY(WelcomeScreenBadge), KEY(GoalsHud), KEY(BoardParent),
               KEY(MapHudNavPageHome), KEY(DailySpecialBadge), KEY(StampCardPanel), KEY(CameraToBoundsFitter),
               KEY(InLevelTimerManager), KEY(MovesHud), KEY(InLevelTimerManagerTransform))
#undef KEY

}
