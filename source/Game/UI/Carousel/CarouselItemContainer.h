#pragma once

#include "Engine/UI/Binding/BindableContainers.h"
#include "Hostside/Animation/ClipRig.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// A page of a carousel. If there are more items than pages, derive from this class, and show the item in SetDataIndex.
class CarouselItemContainer : public Norvex::BindableComponentContainer {
public:
    // The index of the item that the page shows; -1 for none.
    virtual int DataIndex() const { return dataIndex; }
    virtual void SetDataIndex(int index) { dataIndex = index; }
    virtual SceneObject *Content() const { return content.Get(); }
    // Sets the content, or removes it if newContent is null. Old content has to be removed before new content is set.
    virtual void SetContent(SceneObject *newContent);
    virtual void ScrollPositionUpdated() {}

    // The position at which Pose was last called; always 0 if the carousel has no motion clip.
    float AnimPosition() const { return animPosition; }
    // Shows the clip's pose for the page's position: at -1 (left) that of 0 seconds, at 1 (right) that of 1 second.
    void Pose(const AnimationClip &motion, float position);

    static void Describe(TypeDescription<CarouselItemContainer> type);

private:
    Ref<SceneObject> content;

    int dataIndex = -1;
    float animPosition = 0;
    ClipRig rig;
};

// The screen doesn't bind or unbind the content of this container: call BindComponents and UnbindComponents.
class CarouselBindableItemContainer : public CarouselItemContainer {
public:
    void Bind() override {}
    void Unbind() override {}

    static void Describe(TypeDescription<CarouselBindableItemContainer> type);
};

}
