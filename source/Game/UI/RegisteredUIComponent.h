#pragma once

#include "Engine/UI/Screens/UIComponentRegistry.h"
#include "Hostside/Scene/Component.h"

namespace Tarrowby {

// The keys by which parts of the game's screens are found.
struct UIComponentRegistryKey {
    enum Id : int32_t {
        ConsumerTweener = 0,
        GoalViewSet = 1,
        InLevelBoosterContainer = 2,
        PreGameBoosterTweener = 3,
        IslandPaginator = 4,
        Island = 5,
        BoardContainer = 6,
        BoardOverlay = 7,
        PetContainer = 8,
        GameControllerAnimator = 9,
        InLevelSettingsMenu = 10,
        InLevelCollectionShelf = 11,
        LevelView = 12,
        BoardSetView = 14,
        BoardView = 15,
        PlayButton = 16,
        BattlePassBadge = 107,
        WelcomeScreenBadge = 108,
        GoalsHud = 109,
        BoardParent = 110,
        MapHudNavPageHome = 111,
        DailySpecialBadge = 112,
        StampCardPanel = 113,
        CameraToBoundsFitter = 114,
        InLevelTimerManager = 116,
        MovesHud = 117,
        InLevelTimerManagerTransform = 118,
    };
};

// Registers a component in the UI component registry, as long as this object exists. If the registry already has a
// component for the key, that one stays.
class RegisteredUIComponent final : public Component {
public:
    void Register(ScreenOrientation newOrientation);
    void UnRegister(ScreenOrientation from);

    static void Describe(TypeDescription<RegisteredUIComponent> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override { UnRegister(orientation); }

private:
    Ref<Component> component;
    // The screen orientation for which the component is registered: by default, every orientation.
    ScreenOrientation orientation = ScreenOrientation::AutoRotation;
    bool registerOnAwake = true;
    UIComponentRegistryKey::Id key = UIComponentRegistryKey::ConsumerTweener;
};

}
