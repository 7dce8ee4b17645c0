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
    // Replaces the content, or removes it if newContent is null. It is an error to replace content that wasn't removed.
    virtual void SetContent(SceneObject *newContent);
    virtual void ScrollPositionUpdated() {}

    // The page's position between the edges of the motion, from -1 to 1. Only set if the carousel has a motion clip.
    float AnimPosition() const { return animPosition; }
    // Shows the clip's pose for this position, from -1 to 1. The first second of the clip runs from edge to edge.
    void Pose(const AnimationClip &motion, float position);

    static void Describe(TypeDescription<CarouselItemContainer> type);

private:
    Ref<SceneObject> content;

    int dataIndex = -1;
    float animPosition = 0;
    ClipRig rig;
};

// A container that doesn't bind or unbind its content together with the screen.
class CarouselBindableItemContainer : public CarouselItemContainer {
public:
    void Bind() override {}
    void Unbind() override {}

    static void Describe(TypeDescription<CarouselBindableItemContainer> type);
};

}
