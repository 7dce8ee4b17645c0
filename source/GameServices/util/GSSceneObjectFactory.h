#pragma once

namespace gs::popup {
class PopupFactory;
}

namespace gs::util {

// Makes what the campaigns show on the screen.
class GSSceneObjectFactory {
public:
    virtual ~GSSceneObjectFactory() = default;
    // Returns the popup factory, which belongs to the scene.
    virtual popup::PopupFactory *GetPopupFactory() = 0;
};

}
