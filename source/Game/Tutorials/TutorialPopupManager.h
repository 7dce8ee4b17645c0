#pragma once

#include "Engine/Services/Launch/AssetTemplateInstaller.h"
#include "Engine/UI/Tutorials/TutorialEvents.h"

namespace Hostside {
class Animator;
}

namespace Tarrowby {

// Shows the speech bubbles and hands of tutorials at what they point to, and removes them again.
//
// Their animators get the trigger "Show", or "ShowImmediate" when a step runs again, and at the end "Hide". The step
// waits until they have faded in or out.
class TutorialPopupManager final : public Component {
public:
    // In pixels of the screen.
    Vector2 GetScreenPos(const Norvex::TutorialPopupData &data) const;

    static void Describe(TypeDescription<TutorialPopupManager> type);

private:
    void OnCreated() override;

    void OnShowTutorialOverlay(Norvex::ShowTutorialOverlay &event);
    void OnShowTutorialOverlayV2(Norvex::ShowTutorialOverlayV2 &event);
    void OnHideTutorialOverlay() { cutouts.clear(); }
    void OnShowTutorialPopup(Norvex::ShowTutorialPopup &event);
    void OnHideTutorialPopup(Norvex::HideTutorialPopup &event);
    void OnResetTutorialComponents();

    Routine OnShowTutorialPopupAsync(Norvex::TutorialPopupData data, Ref<Transform> parent, Action onComplete);
    Routine OnHideTutorialPopupAsync(Action onComplete);
    SceneObject &CreatePopup(const Norvex::TutorialPopupData &data, Transform *parent);
    void DestroyPopups();

    Vector2 GetComponentPos(const Norvex::TutorialPopupData &data) const;
    Vector2 GetTilePos(const Norvex::TutorialPopupData &data) const;
    Rect GetCutoutBoundingBox() const;

    // The parent of popups that name none.
    Ref<Transform> container;

    // The cutouts of the overlay that is shown.
    std::vector<Ref<Norvex::ITutorialCutoutBoundingBox>> cutouts;
    std::vector<Ref<SceneObject>> objects;
    std::vector<Ref<Animator>> animators;
};

// Creates the canvas of the tutorials, which lies over the game.
class TutorialViewsInstaller final : public Norvex::AssetTemplateInstaller<TutorialPopupManager> {
public:
    static void Describe(TypeDescription<TutorialViewsInstaller> type);
};

}
