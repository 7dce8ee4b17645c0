/*
 * Keeps a row of dots in step with the carousel and turns a click on a dot into a scroll. The
 * carousel's item count sets how many dots there are, and its previewed index sets which one is
 * active. Dots are added and removed only at the end of the list, so a dot's ItemIndex is also its
 * place there.
 */
#include "Game/UI/Carousel/CarouselPagePips.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/LayoutGroup.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

void CarouselPagePip::SetIsActive(bool is) {
    isActive = is;
    UpdateSprite();
}

void CarouselPagePip::SetIsHovered(bool is) {
    isHovered = is;
    UpdateSprite();
}

void CarouselPagePip::UpdateSprite() {
    // Active wins over hovered: an active dot under the pointer still shows ActiveSprite.
    Sprite *sprite = (isActive ? ActiveSprite : isHovered ? HoveredSprite : NormalSprite).Get();
    if (ImageComponent && ImageComponent->Sprite() != sprite)
        ImageComponent->SetSprite(sprite);
    if (const std::string look = isActive ? "on" : "off"; looks && looks->Look() != look)
        looks->Show(look);
}

// --- The row of dots ---

void CarouselPagePipScroller::MatchPipCountToItemCount(int count) {
    if (count < 0)
        return;
    // A failed AddPip adds nothing, so going on would never end the loop.
    while (std::ssize(pips) < count)
        if (!AddPip())
            return;
    for (; std::ssize(pips) > count; pips.pop_back())
        if (pips.back())
            Destroy(pips.back()->Host());
    UpdateSpacing();
}

bool CarouselPagePipScroller::AddPip() {
    const CarouselPagePip *prototype = pipTemplate->GetComponent<CarouselPagePip>();
    if (!prototype) {
        Console::Error("The object referenced in CarouselPagePipScroller's PipTemplate must contain a CarouselPagePip "
                       "behaviour at its top level.");
        return false;
    }
    CarouselPagePip *pip = Instantiate(prototype, pipAttachmentPoint.Get());
    pip->Clicked.Add(Delegate(this, &CarouselPagePipScroller::HandlePipClicked));
    pip->ItemIndex = int(pips.size());
    // The preview signal may have been raised before this dot was made, so its state is read from
    // the carousel.
    pip->SetIsActive(Carousel() && pip->ItemIndex == Carousel()->PreviewedItemIndex());
    pips.push_back(pip);
    return true;
}

void CarouselPagePipScroller::UpdateSpacing() {
    const auto group = GetComponent<HorizontalLayoutGroup>();
    if (!group)
        return;
    // With children expanded, the centres lie (width + spacing) / count apart. For 4 dots of width
    // 20 in a row 100 wide, the spacing is 0.75 * 20 * 4 - 100 = -40, and the centres lie (100 -
    // 40) / 4 = 15 apart.
    const float spacing =
        pips.size() < 2 ? 0 : 0.75f * pipTemplate->SizeDelta().x * float(pips.size()) - GetRectTransform()->Width();
    if (group->Spacing() != spacing)
        group->SetSpacing(spacing);
}

void CarouselPagePipScroller::HandleCarouselPreviewedItemIndexChanged(int index) {
    for (const Ref<CarouselPagePip> &pip : pips)
        pip->SetIsActive(pip->ItemIndex == index);
    if (!pips.empty())
        activePipIndex = index;
}

void CarouselPagePipScroller::HandlePipClicked(int index) {
    // A click on the active dot does nothing. With dot 3 active, a click on dot 1 scrolls in
    // direction -1, and one on dot 5 in direction 1.
    if (index >= 0 && index < std::ssize(pips) && !pips[size_t(index)]->IsActive())
        ScrollToItemIndex(index, index < activePipIndex ? -1 : 1);
}

void CarouselPagePip::Describe(TypeDescription<CarouselPagePip> type) {
    type.Base<RectComponent>()
        .Field<&CarouselPagePip::NormalSprite>("normalSprite")
        .Field<&CarouselPagePip::HoveredSprite>("hoveredSprite")
        .Field<&CarouselPagePip::ActiveSprite>("activeSprite")
        .Field<&CarouselPagePip::ImageComponent>("imageComponent")
        .Fields<&CarouselPagePip::looks>();
}
void CarouselPagePipScroller::Describe(TypeDescription<CarouselPagePipScroller> type) {
    type.Base<CarouselScrollerBase>()
        .Fields<&CarouselPagePipScroller::pipAttachmentPoint, &CarouselPagePipScroller::pipTemplate>();
}
DESCRIBED_TYPE(CarouselPagePip, "Tarrowby.CarouselPagePip")
DESCRIBED_TYPE(CarouselPagePipScroller, "Tarrowby.CarouselPagePipScroller")

}
