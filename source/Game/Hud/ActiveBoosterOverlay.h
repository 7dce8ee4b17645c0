#pragma once

#include "Game/Hud/IActiveBoosterOverlaySortingLayerTarget.h"
#include "Game/Hud/InLevelBoosterButton.h"

#include "Engine/UI/Tutorials/CutoutScrimBinding.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Drawing/SortingLayerName.h"

namespace Tarrowby {

struct BoosterInputEnableEvent;
struct BoosterUseCanceledEvent;

// While a booster is armed, everything but the board and the booster's button is dark, and a panel explains the
// booster. Each layout of the screen has an overlay of its own.
class ActiveBoosterOverlay final : public Component {
public:
    struct DisplayData {
        Ref<InLevelBoosterButton> BoosterButton;
        std::string BoosterTitleKey;
        std::string BoosterDescriptionKey;
        static void Describe(TypeDescription<DisplayData> type);
    };

    // Add or remove the booster's cutout and panel, in the visible layout. If the second argument is false, the scrim
    // itself stays as it is.
    void AddCutoutForBoosterToScrim(std::string_view boosterId, bool showCutoutScrim);
    void RemoveCutoutForBoosterFromScrim(std::string_view boosterId, bool hideCutoutScrim);

    static void Describe(TypeDescription<ActiveBoosterOverlay> type);

protected:
    void OnCreated() override;

private:
    // A drawable in front of the scrim, with its usual sorting layer.
    struct Lifted {
        Ref<Drawable> drawable;
        int sortingLayer;
    };

    void OnBoosterInputEnable(BoosterInputEnableEvent &event);
    void OnBoosterUseStart(BoosterUseStartEvent &event);
    void OnBoosterUseCanceled(BoosterUseCanceledEvent &event);
    void End(const std::string &boosterId);

    void ShowPanel(bool isShown);
    void Lift();
    void Lift(Drawable *drawable, const std::string &sortingLayer);
    void PutBack();
    const DisplayData *Find(std::string_view boosterId) const;

    Ref<CanvasGroup> canvasGroup;
    Ref<Image> boosterIconImage;
    Ref<Label> boosterTitleLabel;
    Ref<Label> boosterDescriptionLabel;
    std::vector<DisplayData> displayDatas;
    Ref<Norvex::CutoutScrimBinding> cutoutScrimBinding;
    // These canvases stay bright: they move to a sorting layer in front of the scrim. An empty name moves nothing.
    std::vector<Ref<Canvas>> canvasesToUpdate;
    SortingLayerName canvasesUpdateSortingLayerName;
    // The first sprite below each of these transforms stays bright, too. It is looked up each time, since goals differ
    // from level to level.
    std::vector<Ref<Transform>> goalMountTransforms;
    SortingLayerName goalSpritesUpdateSortingLayerName;
    std::vector<Ref<IActiveBoosterOverlaySortingLayerTarget>> sortingLayerTargets;
    SortingLayerName targetSortingLayerName;
    bool isPortraitLayoutOverlay = true;

    std::vector<Lifted> lifted;
    bool areTargetsLifted = false;
};

// Keeps a booster armed when the screen is turned: its button in the other layout takes over.
class SelectedBoosterController final : public Component {
public:
    static void Describe(TypeDescription<SelectedBoosterController> type);

protected:
    void OnCreated() override;

private:
    struct Layout {
        std::vector<Ref<InLevelBoosterButton>> buttons;
        Ref<ActiveBoosterOverlay> overlay;
        static void Describe(TypeDescription<Layout> type);

        InLevelBoosterButton *Find(std::string_view boosterName) const;
    };

    void OnScreenOrientationChanged();
    void OnBoosterInputEnable(BoosterInputEnableEvent &event);
    void Forget() { currentBoosterSelection.clear(); }

    Layout portrait;
    Layout landscape;
    // Empty while no booster is armed.
    std::string currentBoosterSelection;
};

}
