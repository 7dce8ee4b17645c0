#pragma once

#include "Engine/UI/Binding/ModelBindableObject.h"

namespace Tarrowby {

// The base of objects that know whether their slot on the screen is the one for portrait or for landscape.
template <typename T>
class ScreenOrientedModelBindableObject : public Norvex::AbstractModelBindableObject<T>,
                                          public Norvex::IScreenOrientationBinder {
public:
    void BindScreenOrientation(ScreenOrientation newOrientation) override { orientation = newOrientation; }

protected:
    ScreenOrientation orientation = ScreenOrientation::Portrait;
};

}
