#pragma once

#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Resizes a box whenever the text of the label inside it changes, so that the text fits.
class TextFitterWithOffsets final : public Component {
public:
    void FitToText();

    float PaddingLeft() const { return paddingLeft; }
    float PaddingRight() const { return paddingRight; }
    float PaddingTop() const { return paddingTop; }
    float PaddingBottom() const { return paddingBottom; }
    void SetPaddingLeft(float value) { Change(paddingLeft, value); }
    void SetPaddingRight(float value) { Change(paddingRight, value); }
    void SetPaddingTop(float value) { Change(paddingTop, value); }
    void SetPaddingBottom(float value) { Change(paddingBottom, value); }

    static void Describe(TypeDescription<TextFitterWithOffsets> type);

protected:
    void OnCreated() override;

private:
    void Change(float &padding, float value);
    void OnLayoutChanged();

    Ref<RectTransform> dynamicTransform;
    Ref<Label> textToFitTo;
    Vector2 minimumDimensions;
    // 0 is no limit.
    Vector2 maximumDimensions;
    float paddingLeft = 0;
    float paddingRight = 0;
    float paddingTop = 0;
    float paddingBottom = 0;
    // Added on both sides, in addition to the paddings.
    float horizontalMargin = 0;
    float verticalMargin = 0;

    std::string lastText;
};

}
