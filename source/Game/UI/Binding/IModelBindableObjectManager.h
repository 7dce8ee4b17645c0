#pragma once

namespace Tarrowby {

// A component that fills a slot of its screen with the objects of live events.
class IModelBindableObjectManager {
public:
    virtual ~IModelBindableObjectManager() = default;
    virtual void RefreshObjectLayout() = 0;
    virtual void HideObjectLayout() = 0;
};

}
