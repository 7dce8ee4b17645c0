#pragma once

#include "Hostside/Canvas/Slider.h"
#include "Hostside/Window/KeyRepeat.h"

namespace Hostside {
class TextField;
}

namespace Norvex {

// A slider for whole numbers, which can also be changed by the arrow keys, or typed into the field beside it.
//
// Between a negative and a positive limit, zero is in the middle, and each half has its own scale. After
// SetFullRange(true), there is a single scale.
class DesktopSlider final : public DraggedValue {
public:
    int32_t Number() const { return int32_t(Value()); }
    int32_t LimitMin() const { return limitMin; }
    int32_t LimitMax() const { return limitMax; }
    void SetLimits(int32_t min, int32_t max);
    bool IsFullRange() const { return fullRange; }
    void SetFullRange(bool is);

    void OnUpdateSelected() override;

    static void Describe(TypeDescription<DesktopSlider> type);

protected:
    void OnCreated() override;
    void ShowState(bool isInstant) override;

    float Allowed(float wanted) const override;
    float ValueAt(float part) const override;
    void PlaceParts() override;

private:
    bool IsCentred() const { return !fullRange && limitMin < 0 && limitMax > 0; }
    float PartOf(float value) const;
    void OnTyped(const std::string &text);

    int32_t limitMin = 0;
    int32_t limitMax = 100;
    bool fullRange = false;
    // The bar from zero, or from the lower limit, to the value.
    Ref<RectTransform> fill;
    Ref<TextField> field;
    KeyRepeat keys;
};

}
