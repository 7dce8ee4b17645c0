#pragma once

#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Drawing/SortingLayerName.h"

namespace Tarrowby {

// A scrim over the whole screen, with chosen elements of the interface drawn above it. Only the elements' sorting order
// changes, not their parents, and is restored afterwards. Guides (FtueBuilder.h) create their own binder.
class SimpleSpotlightBinder final : public Component {
public:
    static constexpr float usualBoundingScrimScale = 1.25f;

    void SetSortingLayer(std::string sortingLayerName, int32_t sortingOrder);
    // Fades the scrim in or out. A fade that is still running is stopped, without its callback.
    void Show(Action onComplete = {});
    void Hide(Action onComplete = {});
    void QuickHide();

    // Draws an element above the scrim. A bounding scrim is a darker patch behind the element.
    void AddSpotlight(SceneObject *subject, int32_t sortingOffset = 0, bool createBoundingScrim = false,
                      float boundingScrimScale = usualBoundingScrimScale);
    // Draws a button above the scrim, where it can be pressed. extraOnClick is called in addition to the button's own
    // listeners.
    void AddClickableSpotlight(Button *button, Action extraOnClick = {}, int32_t sortingOffset = 0);
    // Pass false between the steps of a guide, to keep the components that were added to the elements for the next
    // step.
    void RemoveAllSpotlights(bool destroyAddedComponents);

    // Adds a callback for a tap anywhere.
    void AddTapToContinueListener(Action action);
    void RemoveAllTapToContinueListeners();
    void SetTapToContinueTextEnabled(bool enabled) { tapToContinueTextEnabled = enabled; }
    // Whether the sprites of an element are drawn above the scrim, too.
    void SetSpriteRendererSpotlightsEnabled(bool enabled) { spriteRenderersSpotlightsEnabled = enabled; }

    void Cleanup();

    static void Describe(TypeDescription<SimpleSpotlightBinder> type);

private:
    static constexpr float fadeDurationSeconds = 0.25f;

    // A canvas or a sorting group, with its sorting before it was lit.
    template <typename T>
    struct Modified {
        explicit Modified(T &sorted);
        void Restore() const;

        Ref<T> sorted;
        int previousSortingLayer;
        int previousSortingOrder;
        bool previousEnabled;
        bool previousOverrideSorting = false;
    };
    struct ConstrainedBoundingScrim {
        Ref<RectTransform> subject;
        Ref<Image> boundingScrimImage;
        float boundingScrimScaleFactor;
    };

    void OnStart() override { PlaceScrimCanvas(); }
    void OnLateUpdate() override;

    void PlaceScrimCanvas() const;
    void StartFade(const Color &from, const Color &to, Action onComplete);
    Routine Fade(Color from, Color to, Action onComplete);
    void SetColor(const Color &color) const;

    template <typename T>
    void Lift(SceneObject &subject, int32_t sortingOffset, std::vector<Modified<T>> &modified,
              std::vector<Ref<T>> &added) const;
    void CreateBoundingScrim(RectTransform &subject, float scale);

    Ref<Image> scrimImage;
    Ref<Canvas> scrimCanvas;
    Ref<Material> boundingScrimMaterial;
    Color shownColor{0, 0, 0, 1};
    Color hiddenColor{0, 0, 0, 0};
    Ref<Button> tapToContinueButton;
    Ref<SceneObject> tapToContinueText;
    SortingLayerName sortingLayerName;
    int32_t sortingOrder = 0;

    bool tapToContinueTextEnabled = true;
    bool spriteRenderersSpotlightsEnabled = false;
    Routine fade;

    std::vector<Modified<Canvas>> modifiedCanvases;
    std::vector<Modified<SortingGroup>> modifiedSortingGroups;
    std::vector<Ref<Canvas>> addedCanvases;
    std::vector<Ref<SortingGroup>> addedSortingGroups;
    std::vector<Ref<GraphicRaycaster>> addedGraphicRaycasters;
    std::vector<std::pair<Ref<Button>, Connection>> addedButtonListeners;
    std::vector<ConstrainedBoundingScrim> boundingScrims;
};

}
