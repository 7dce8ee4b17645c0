#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Scene/SceneObject.h"

#include <memory>

namespace Norvex {

// One item of a list. Each list derives its own.
class IDynamicScrollData {
public:
    virtual ~IDynamicScrollData() = default;
};
using ScrollItem = std::shared_ptr<IDynamicScrollData>;

// The view of an item. It comes from a pool, and shows one item after the other.
class AbstractDynamicScrollObject : public RectComponent {
public:
    virtual SceneObject *ContentRoot() const { return contentRoot.Get(); }
    // Blank, for the pool.
    virtual void ResetDynamicScrollObject() = 0;
    virtual void UpdateDynamicScrollObject(const ScrollItem &data, int index) = 0;

    static void Describe(TypeDescription<AbstractDynamicScrollObject> type);

private:
    Ref<SceneObject> contentRoot;
};

// One that remembers what it shows, and tells its list when it has another size.
class AbstractSingleAxisScrollObject : public AbstractDynamicScrollObject {
public:
    // Gets the size delta.
    Delegate<void(const Vector2 &size)> ScrollObjectRectTransformSizeChanged;

    const ScrollItem &CachedData() const { return cachedData; }
    // -1 while it shows nothing.
    int SelfDataIndex() const { return selfDataIndex; }

    void ResetDynamicScrollObject() override;
    void UpdateDynamicScrollObject(const ScrollItem &data, int index) override;
    // Items before it have come or gone.
    virtual void OnDataIndexUpdated(int newIndex) { selfDataIndex = newIndex; }
    // Its item has changed within.
    virtual void RefreshView() {}

    static void Describe(TypeDescription<AbstractSingleAxisScrollObject> type);

protected:
    void OnRectSizeChanged() override;

private:
    ScrollItem cachedData;
    int selfDataIndex = -1;
};

}
