#pragma once

#include "GameServices/crm/v3/popup/elements/CRMv3AssetBehaviour.h"

namespace gs::crm::v3::popup::elements {

class ElementsInstantiator {
public:
    // Makes a new object of that name, which hangs from the lower left corner of its parent and has no size yet.
    using Instantiator = Delegate<RectTransform *(const std::string &objectName, SceneObject &parent)>;
    using ButtonCallback = Delegate<void(containers::PopupButton &button)>;

    explicit ElementsInstantiator(Instantiator instantiator) : _instantiator(std::move(instantiator)) {}

    // The asset must outlive the returned component.
    CRMv3AssetBehaviour *InstantiateAsset(containers::PopupAsset &asset, const ButtonCallback &buttonCallback,
                                          SceneObject &parent) const;

private:
    SceneObject &New(const containers::PopupAsset &asset, const Vector2 &position, SceneObject &parent) const;
    SceneObject &NewImage(const containers::PopupImage &image, SceneObject &parent) const;
    SceneObject &NewButton(containers::PopupButton &button, const ButtonCallback &callback, SceneObject &parent) const;
    SceneObject &NewLabel(const containers::PopupTextAsset &text, SceneObject &parent) const;
    CRMv3AssetBehaviour *NewVideo(containers::PopupVideo &video, SceneObject &parent) const;

    Instantiator _instantiator;
};

}
