#pragma once

#include "Engine/UI/Binding/ModelBindableObject.h"

namespace Tarrowby {

// The base of objects that models show on a screen with two layouts. Each object belongs to one of the layouts.
template <typename T>
class ScreenOrientedModelBindableObject : public Norvex::AbstractModelBindableObject<T>,
                                          public Norvex::IScreenOrientationBinder {
public:
    void BindScreenOrientation(ScreenOrientation newOrientation) override { orientation = newOrientation; }

protected:
    ScreenOrientation orientation = ScreenOrientation::Portrait;
};

}
