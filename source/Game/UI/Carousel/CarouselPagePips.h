#pragma once

#include "Game/UI/Carousel/CarouselScrollers.h"

#include "Engine/UI/Controls/Looks.h"
#include "Hostside/Canvas/Image.h"

namespace Tarrowby {

// The dot of one page.
class CarouselPagePip final : public RectComponent,
                              public IPointerEnterHandler,
                              public IPointerExitHandler,
                              public IPointerDownHandler,
                              public IPointerUpHandler,
                              public IPointerClickHandler {
public:
    // Raised with the dot's index.
    Signal<CarouselPagePip, int> Clicked;

    Ref<Sprite> NormalSprite;
    Ref<Sprite> HoveredSprite;
    Ref<Sprite> ActiveSprite;
    Ref<Image> ImageComponent;
    int ItemIndex = 0;

    bool IsActive() const { return isActive; }
    void SetIsActive(bool is);
    bool IsHovered() const { return isHovered; }
    void SetIsHovered(bool is);
    void UpdateSprite();

    void OnPointerEnter(PointerEvent &) override { SetIsHovered(true); }
    void OnPointerExit(PointerEvent &) override { SetIsHovered(false); }
    // Handled here, so that no object above the dot gets the press.
    void OnPointerDown(PointerEvent &) override {}
    void OnPointerUp(PointerEvent &) override {}
    void OnPointerClick(PointerEvent &) override { Clicked.Raise(ItemIndex); }

    static void Describe(TypeDescription<CarouselPagePip> type);

private:
    // Optional. Has the looks "on" and "off", for dots that change more than their picture.
    Ref<Norvex::Looks> looks;

    bool isActive = false;
    bool isHovered = false;
};

// A row of dots that shows the previewed page. A click on a dot goes to its page. Sets the spacing of its object's
// HorizontalLayoutGroup so that the dots' centres lie three quarters of a dot's width apart. The group must expand its
// children.
class CarouselPagePipScroller final : public CarouselScrollerBase {
public:
    const std::vector<Ref<CarouselPagePip>> &Pips() const { return pips; }
    void MatchPipCountToItemCount(int count);

    static void Describe(TypeDescription<CarouselPagePipScroller> type);

protected:
    void HandleCarouselItemCountChanged(int count) override { MatchPipCountToItemCount(count); }
    void HandleCarouselPreviewedItemIndexChanged(int index) override;
    void OnRectSizeChanged() override { UpdateSpacing(); }

private:
    bool AddPip();
    void UpdateSpacing();
    void HandlePipClicked(int index);

    Ref<Transform> pipAttachmentPoint;
    Ref<RectTransform> pipTemplate;

    std::vector<Ref<CarouselPagePip>> pips;
    int activePipIndex = 0;
};

}
