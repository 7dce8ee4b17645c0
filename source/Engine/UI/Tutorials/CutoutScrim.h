#pragma once

#include "Engine/UI/Layout/RectConstraints.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/Selectable.h"

#include <optional>

namespace Hostside {
class SpriteRenderer;
}

namespace Norvex {

// An image that is invisible where the scrim's holes are.
class CutoutScrimImage final : public Image {
public:
    static void Describe(TypeDescription<CutoutScrimImage> type);

private:
    void Draw(Batch &batch, const Camera *camera, float alpha) override;
};

// Darkens the whole screen, except for holes that have the shapes of chosen objects and follow them. A tap on a
// button's hole presses the button. Several screens share one scrim through a CutoutScrimBinding.
class CutoutScrim final : public Component {
public:
    struct SortingParameters {
        // If empty, the template's layer is used.
        std::string sortingLayerName;
        int32_t sortingOrder = 0;

        // Convert the parameters from and to a Value, so that a SortParameterEvent can pass them on.
        static SortingParameters FromValue(const Value &value);
        Value ToValue() const;
    };
    // Calls that designers set up. They can receive the sorting parameters.
    using SortParameterEvent = EventList;

    class ClickHandler final : public Component, public IPointerClickHandler {
    public:
        void OnPointerClick(PointerEvent &event) override;

        Ref<Button> button;
        EventList onClick;
    };

    // Fades in from transparent, and calls back when the scrim is dark. Parameters that are not given are taken from
    // the template.
    void Show(Action onComplete = {});
    void Show(const SortingParameters &sorting, Action onComplete = {});
    void Show(std::string_view sortingLayerName, Action onComplete = {});
    void Show(std::string_view sortingLayerName, int32_t sortingOrder, Action onComplete = {});
    void Show(int32_t sortingOrder, Action onComplete = {});
    void Show(int32_t sortingLayerID, int32_t sortingOrder, Action onComplete = {});
    // Fades out, then calls back. If a Show was unfinished, its callback is called then, too. A new Show during the
    // fade discards these callbacks.
    void Hide(Action onComplete = {});

    Foundation::Color Color() const;
    void SetColor(const Foundation::Color &color);
    Hostside::Canvas &Canvas();
    RectTransformConstraint &RectConstraint() const { return *GetOrAddComponent<RectTransformConstraint>(); }
    RectTransformMeshConstraint &MeshConstraint() const { return *GetOrAddComponent<RectTransformMeshConstraint>(); }

    // Creates a hole in the shape of the image, which follows nothing yet. Returns null without an image. leaderName
    // only names the hole.
    Image *CreateFollower(const Image *shape, std::string_view leaderName) const;

    // Add a hole that follows the leader, the image or the sprite, in place of any earlier one.
    Image *AddCutout(RectTransform *leader, const Image *shape);
    Image *AddCutout(Image *image);
    void AddCutout(SpriteRenderer *sprite);
    // Adds a hole, even if the button has one already. onClick is called after the button's own calls.
    void AddCutout(Button *button, const EventList &onClick = {});
    // Adds a hole around the given renderers or, without any, around all renderers below the leader. Does nothing if
    // the leader already has such a hole.
    void AddCutout(Transform *leader, const Image *shape, std::vector<Ref<Renderer>> leaderRenderers);
    // Adds a hole that follows the leader: a button, an image, a rectangle, a sprite renderer, or a binding of one of
    // these.
    void AddCutout(Object *leader, const EventList &onClick);

    void RemoveCutout(RectTransform *leader);
    void RemoveCutout(Image *image);
    void RemoveCutout(SpriteRenderer *sprite);
    void RemoveCutout(Button *button);
    void RemoveCutout(Transform *leader);
    void RemoveCutout(Object *leader);
    void RemoveAllCutouts();

    static void Describe(TypeDescription<CutoutScrim> type);

private:
    struct ColorInterpolator {
        // In seconds.
        float duration = 1;
        Foundation::Color shownColor{0, 0, 0, 1};
        Foundation::Color hiddenColor{0, 0, 0, 0};

        bool IsActive = false;
        float normalizedTime = 0;
        Foundation::Color startColor;
        Foundation::Color endColor;
        std::vector<Action> onComplete;

        void Start(const Foundation::Color &from, const Foundation::Color &to, Action callback);
        static void Describe(TypeDescription<ColorInterpolator> type);
    };
    struct Sorting {
        int32_t layerID;
        int32_t order;
    };

    void OnUpdate() override;
    const Sorting &DefaultSorting();
    Image &CreateHole(std::string_view name) const;

    Ref<CutoutScrimImage> image;
    ColorInterpolator colorInterpolator;
    Ref<Material> cutoutMaterial;
    Foundation::Color cutoutColor{0, 0, 0, 1};

    std::optional<Sorting> defaultSorting;
};

}
