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

// Covers the screen from GameEventLoadingStarted until the loading is over, and at least for minimumTimeToWait. A new
// player sees it until his first level is there. On the way to the map it shows a tip.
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
    // The loading text: textMeshGray while a popup is loaded, otherwise textMesh.
    Ref<Label> textMesh;
    Ref<Label> textMeshGray;
    Ref<Graphic> background;
    Ref<Graphic> hourGlass;
    // The seconds that the screen is shown at least, and those in which it then fades out. Nothing waits for the end of
    // the fade. Without a CanvasGroup on the container, the screen vanishes at once.
    float minimumTimeToWait = 0;
    float fadeTime = 0;
    // Both may be null. The text's key is "loading_tip_" and the name of the picture.
    Ref<Image> gameTipImage;
    Ref<Label> gameTipText;
    // The pictures of the tips; newGameTips are for levels whose breakers can be tapped. A new player sees only the
    // first three, and each level won adds the next one.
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
