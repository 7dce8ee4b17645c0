#pragma once

#include "Engine/UI/Binding/BindableContainers.h"
#include "Hostside/Animation/ClipRig.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// A page of a carousel. Where there are more items than pages, derive from it and show the item in SetDataIndex.
class CarouselItemContainer : public Norvex::BindableComponentContainer {
public:
    // -1 for none.
    virtual int DataIndex() const { return dataIndex; }
    virtual void SetDataIndex(int index) { dataIndex = index; }
    virtual SceneObject *Content() const { return content.Get(); }
    // What it has had before is detached, after an error if something takes its place.
    virtual void SetContent(SceneObject *newContent);
    virtual void ScrollPositionUpdated() {}

    // From -1 at the left edge to 1 at the right one, where the carousel has a motion clip.
    float AnimPosition() const { return animPosition; }
    // The first second of the clip runs from edge to edge.
    void Pose(const AnimationClip &motion, float position);

    static void Describe(TypeDescription<CarouselItemContainer> type);

private:
    Ref<SceneObject> content;

    int dataIndex = -1;
    float animPosition = 0;
    ClipRig rig;
};

// One whose content is not bound with the screen.
class CarouselBindableItemContainer : public CarouselItemContainer {
public:
    void Bind() override {}
    void Unbind() override {}

    static void Describe(TypeDescription<CarouselBindableItemContainer> type);
};

}
