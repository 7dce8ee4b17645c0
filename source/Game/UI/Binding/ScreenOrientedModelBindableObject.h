#pragma once

#include "Engine/UI/Binding/ModelBindableObject.h"

namespace Tarrowby {

// The base of a model's objects on a screen that is laid out twice: each belongs to one of the layouts.
template <typename T>
class ScreenOrientedModelBindableObject : public Norvex::AbstractModelBindableObject<T>,
                                          public Norvex::IScreenOrientationBinder {
public:
    void BindScreenOrientation(ScreenOrientation newOrientation) override { orientation = newOrientation; }

protected:
    ScreenOrientation orientation = ScreenOrientation::Portrait;
};

}
