#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/UI/Tutorials/TutorialEvents.h"

namespace Hostside {
class Animator;
class RectTransform;
}

// Parts of the interface that tutorials can point at.
namespace Norvex {

class ITutorialManager;

// A part of the interface that tutorial commands can show and hide. The tutorial manager knows it by its id while its
// screen is shown.
class AbstractTutorialComponent : public AbstractBindableComponent, public virtual ITutorialCutoutBoundingBox {
public:
    using ComponentDataId = Norvex::ComponentDataId;

    std::string Id() const { return id.Id(); }
    void SetSubId(std::string subId);
    Hostside::RectTransform *RectTransform();
    Rect GetBoundingBox() override;

    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<AbstractTutorialComponent> type);

protected:
    void Invalidate() { finalized = false; }
    virtual void CalculateBoundingBox();
    virtual void CalculateRect();

    // In screen pixels.
    RectInt rect;

private:
    void OnShowTutorialComponent(ShowTutorialComponent &event);
    void OnHideTutorialComponent(HideTutorialComponent &event);
    void OnResetTutorialComponents(ResetTutorialComponents &event);

    ComponentDataId id;
    Ref<Hostside::RectTransform> rectTransform;
    Ref<Animator> animator;

    Ref<ITutorialManager> tutorialManager;
    // Whether the rectangle has been calculated, and for which screen size.
    bool finalized = false;
    Vector2Int screenSize;
    BusHandlers handlers;
};

// Makes a hole in a TutorialOverlay.
class TutorialComponent final : public AbstractTutorialComponent, public ITutorialCutout {
public:
    enum class CutoutType : int32_t { Rectangle, Circle };

    void Apply(std::span<Color32> pixels, int32_t width, int32_t height, Color32 color) override;
    bool AllowInput(const Vector2 &point) const override;

    static void Describe(TypeDescription<TutorialComponent> type);

private:
    void CalculateRect() override;

    CutoutType type = CutoutType::Rectangle;

    Vector2Int origin;
    int32_t radius = 0;
};

// Makes holes in a TutorialOverlayV2.
class TutorialComponentV2 final : public AbstractTutorialComponent, public ITutorialCutoutV2 {
public:
    std::vector<Image *> GetBindableImages() const override;

    static void Describe(TypeDescription<TutorialComponentV2> type);

private:
    std::vector<Ref<Image>> cutoutImageBindings;
    bool bindAllCutoutImagesFromChildren = false;
};

}
