#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Scene/SceneObject.h"

#include <memory>

namespace Norvex {

// One item of a list. Each list has a subclass for its items.
class IDynamicScrollData {
public:
    virtual ~IDynamicScrollData() = default;
};
using ScrollItem = std::shared_ptr<IDynamicScrollData>;

// The view of an item. It comes from a pool, and shows different items one after the other.
class AbstractDynamicScrollObject : public RectComponent {
public:
    virtual SceneObject *ContentRoot() const { return contentRoot.Get(); }
    // Clears the view before it returns to the pool.
    virtual void ResetDynamicScrollObject() = 0;
    virtual void UpdateDynamicScrollObject(const ScrollItem &data, int index) = 0;

    static void Describe(TypeDescription<AbstractDynamicScrollObject> type);

private:
    Ref<SceneObject> contentRoot;
};

// A view that remembers its item, and notifies its list when its size has changed.
class AbstractSingleAxisScrollObject : public AbstractDynamicScrollObject {
public:
    // Called with the new SizeDelta() of the view's RectTransform.
    Delegate<void(const Vector2 &size)> ScrollObjectRectTransformSizeChanged;

    const ScrollItem &CachedData() const { return cachedData; }
    // -1 while the view shows no item.
    int SelfDataIndex() const { return selfDataIndex; }

    void ResetDynamicScrollObject() override;
    void UpdateDynamicScrollObject(const ScrollItem &data, int index) override;
    // Called when items before this one were added or removed.
    virtual void OnDataIndexUpdated(int newIndex) { selfDataIndex = newIndex; }
    // Called when the data of the item has changed.
    virtual void RefreshView() {}

    static void Describe(TypeDescription<AbstractSingleAxisScrollObject> type);

protected:
    void OnRectSizeChanged() override;

private:
    ScrollItem cachedData;
    int selfDataIndex = -1;
};

}
