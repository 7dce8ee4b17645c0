#pragma once

#include "Game/Events/LoadingEvents.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/BlockadeToken.h"
#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Binding/CoreBehaviour.h"

namespace Hostside {
class CanvasGroup;
class Graphic;
class Image;
class Label;
class Sprite;
}

namespace Norvex {
struct StopBlockadeEvent;
}

namespace Tarrowby {

class LoadingScreenConfig;

// Covers the screen from GameEventLoadingStarted until the loading is over, but for a minimum time at least, and for a
// new player until the first level is there. On the way to the map it shows a tip.
class GameLoadingScreen final : public Norvex::CoreBehaviour {
public:
    // Whether the screen shows newGameTips instead of gameTips.
    static bool EnableNewGameplay();
    static bool IsHideBlocked();

    static void Describe(TypeDescription<GameLoadingScreen> type);

protected:
    void OnStart() override { WhenAppIsInitialized(Delegate(this, &GameLoadingScreen::Initialize)); }

private:
    void Initialize();

    void Show(GameEventLoadingStarted &event);
    void Style(LoadingType type);
    // Shows a tip. Returns false if there is none.
    bool ShowAnyTip();
    void SetTipEnabled(bool isEnabled);
    void BeginLoadCustomLoadingScreen(const WeakReference &screenTemplate, const std::string &eventId);
    void ShowCustomLoadingScreen(const Ref<SceneObject> &model, const std::string &eventId);
    void OnHideLoadingTooltip();

    void OnEnterFirstSessionFTUE() { Block(Norvex::BlockadeType::FirstSessionFTUE); }
    void OnExitFirstSessionFTUE();
    void OnFinishLoadingGame() { RequestHide(); }
    void RequestHide();
    void OnStopBlockade(Norvex::StopBlockadeEvent &event);
    void Hide();
    Routine AsyncHide();
    Routine FadeOut();

    Ref<SceneObject> container;
    // The second label is for the loading of popups.
    Ref<Label> textMesh;
    Ref<Label> textMeshGray;
    Ref<Graphic> background;
    Ref<Graphic> hourGlass;
    // In seconds. Nothing waits for the end of the fade, which needs a CanvasGroup on the container.
    float minimumTimeToWait = 0;
    float fadeTime = 0;
    // Both may be null. The text's key is "loading_tip_" and the name of the picture.
    Ref<Image> gameTipImage;
    Ref<Label> gameTipText;
    // In the order in which the tips help a newcomer: each level that he wins adds one.
    std::vector<Ref<Sprite>> gameTips;
    std::vector<Ref<Sprite>> newGameTips;
    // May be null.
    Ref<LoadingScreenConfig> loadingScreenConfig;

    bool isShowing = false;
    bool isHiding = false;
    Norvex::TypedBlockadeToken<Norvex::BlockadeType> blockadeToken{this, Norvex::BlockadeType::Popups};
    Ref<SceneObject> activeCustomLoadingScreen;
    Norvex::AssetService::Loaded<SceneObject> pendingCustomLoad;
    Routine fade;
    Norvex::BusHandlers handlers;
};

// Creates the loading screen as a child of its object.
class LoadingScreenContainer final : public Component {
public:
    static void Describe(TypeDescription<LoadingScreenContainer> type);

protected:
    void OnCreated() override;

private:
    void OnLoaded(const Ref<SceneObject> &model);
    void DoWithout();

    WeakReference gameLoadingScreen;
};

struct ObbChecker {
    // Whether the content is in an expansion file, and not in the app's own package.
    static bool IsObbAvailable();
};

}
