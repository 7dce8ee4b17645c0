/*
 * Holds a page's content as a child of the page's own transform, and turns the page's position
 * into a moment of the motion clip.
 */
#include "Game/UI/Carousel/CarouselItemContainer.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/Transform.h"

namespace Tarrowby {

void CarouselItemContainer::SetContent(SceneObject *newContent) {
    // Only reported: the old content is then detached, not destroyed, and the new content takes
    // its place.
    if (content && newContent)
        Console::Error("Carousel content being set over another content.");
    if (content)
        content->GetTransform()->SetParent(nullptr, false);
    content = newContent;
    if (!content)
        return;
    content->GetTransform()->SetParent(GetTransform(), false);
    content->GetTransform()->SetLocalPosition({});
}

void CarouselItemContainer::Pose(const AnimationClip &motion, float position) {
    animPosition = position;
    rig.Begin();
    // Maps the range from -1 to 1 to seconds from 0 to 1: position 0 gives 0.5, and position 0.5
    // gives 0.75.
    rig.Apply(*Host(), motion, (position + 1) / 2);
}

void CarouselItemContainer::Describe(TypeDescription<CarouselItemContainer> type) {
    type.Base<BindableComponentContainer>().Fields<&CarouselItemContainer::content>();
}
void CarouselBindableItemContainer::Describe(TypeDescription<CarouselBindableItemContainer> type) {
    type.Base<CarouselItemContainer>();
}
DESCRIBED_TYPE(CarouselItemContainer, "Tarrowby.CarouselItemContainer")
DESCRIBED_TYPE(CarouselBindableItemContainer, "Tarrowby.CarouselBindableItemContainer")

}
