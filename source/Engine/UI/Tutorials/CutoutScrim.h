#pragma once

#include "Engine/UI/Layout/RectConstraints.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/Selectable.h"

#include <optional>

namespace Hostside {
class SpriteRenderer;
}

namespace Norvex {

// An image that is not seen where the holes of a scrim lie on it.
class CutoutScrimImage final : public Image {
public:
    static void Describe(TypeDescription<CutoutScrimImage> type);

private:
    void Draw(Batch &batch, const Camera *camera, float alpha) override;
};

// Darkens the whole screen, except for holes that have the shapes of chosen things and follow them. A tap on the hole
// of a button presses the button. Screens share one through a CutoutScrimBinding.
class CutoutScrim final : public Component {
public:
    struct SortingParameters {
        // Empty for the layer that the template has.
        std::string sortingLayerName;
        int32_t sortingOrder = 0;

        // As wired calls hand it on.
        static SortingParameters FromValue(const Value &value);
        Value ToValue() const;
    };
    // Calls that are given the sorting parameters.
    using SortParameterEvent = EventList;

    class ClickHandler final : public Component, public IPointerClickHandler {
    public:
        void OnPointerClick(PointerEvent &event) override;

        Ref<Button> button;
        EventList onClick;
    };

    // Each fades in from nothing, and calls back when it is dark. What is not given is as the template has it.
    void Show(Action onComplete = {});
    void Show(const SortingParameters &sorting, Action onComplete = {});
    void Show(std::string_view sortingLayerName, Action onComplete = {});
    void Show(std::string_view sortingLayerName, int32_t sortingOrder, Action onComplete = {});
    void Show(int32_t sortingOrder, Action onComplete = {});
    void Show(int32_t sortingLayerID, int32_t sortingOrder, Action onComplete = {});
    // A show that has not come to its end calls back with it; a show that follows takes its place.
    void Hide(Action onComplete = {});

    Foundation::Color Color() const;
    void SetColor(const Foundation::Color &color);
    Hostside::Canvas &Canvas();
    RectTransformConstraint &RectConstraint() const { return *GetOrAddComponent<RectTransformConstraint>(); }
    RectTransformMeshConstraint &MeshConstraint() const { return *GetOrAddComponent<RectTransformMeshConstraint>(); }

    // A hole in the shape of the image that follows nothing yet; none without an image.
    Image *CreateFollower(const Image *shape, std::string_view leaderName) const;

    // These take the place of a hole that the leader has.
    Image *AddCutout(RectTransform *leader, const Image *shape);
    Image *AddCutout(Image *image);
    void AddCutout(SpriteRenderer *sprite);
    // Each time a further one. The calls follow those of the button.
    void AddCutout(Button *button, const EventList &onClick = {});
    // Around the renderers, or all below the leader. One that has a hole keeps it.
    void AddCutout(Transform *leader, const Image *shape, std::vector<Ref<Renderer>> leaderRenderers);
    // A button, image, rectangle or sprite renderer, or the binding of one.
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
