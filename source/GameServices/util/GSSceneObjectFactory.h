#pragma once

namespace gs::popup {
class PopupFactory;
}

namespace gs::util {

// Makes what the campaigns show on the screen.
class GSSceneObjectFactory {
public:
    virtual ~GSSceneObjectFactory() = default;
    // The popup factory belongs to the scene.
    virtual popup::PopupFactory *GetPopupFactory() = 0;
};

}
