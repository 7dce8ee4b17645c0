/*
 * Sizes a box around its label from the text's preferred size, the paddings and the margins, then
 * insets the label by the same amounts. A layout change of the label leads to FitToText only if
 * the text differs from the last one fitted, while a changed padding always does.
 */
#include "Game/UI/Text/TextFitterWithOffsets.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void TextFitterWithOffsets::OnCreated() {
    if (textToFitTo)
        textToFitTo->LayoutChanged.Add(Delegate(this, &TextFitterWithOffsets::OnLayoutChanged));
}

void TextFitterWithOffsets::OnLayoutChanged() {
    // FitToText moves the label's edges, which can change its layout again. Comparing with
    // lastText, which is stored first there, keeps that from repeating the fit.
    if (textToFitTo->Text() != lastText)
        FitToText();
}

void TextFitterWithOffsets::Change(float &padding, float value) {
    padding = value;
    FitToText();
}

void TextFitterWithOffsets::FitToText() {
    lastText = textToFitTo->Text();
    // With a left padding of 10, a right padding of 20 and a horizontal margin of 5, the insets
    // are 15 and 25, and the frame is 40 wide.
    const Vector2 lowerLeft(paddingLeft + horizontalMargin, paddingBottom + verticalMargin);
    const Vector2 upperRight(paddingRight + horizontalMargin, paddingTop + verticalMargin);
    const Vector2 frame = lowerLeft + upperRight;

    // The text gets the width that the frame leaves. The clamp prevents a negative width if there
    // is no maximum or the frame exceeds it.
    const Vector2 text = textToFitTo->PreferredSize(std::max(maximumDimensions.x - frame.x, 0.0f));
    const Vector2 limit(maximumDimensions.x > 0 ? maximumDimensions.x : Math::Infinity,
                        maximumDimensions.y > 0 ? maximumDimensions.y : Math::Infinity);
    // The limit is applied last, so the maximum wins over a larger minimum.
    dynamicTransform->SetSize(Math::Min(Math::Max(minimumDimensions, frame + text), limit));
    textToFitTo->GetRectTransform()->SetOffsetMin(lowerLeft);
    // Negated, since the upper right corner has to move inwards.
    textToFitTo->GetRectTransform()->SetOffsetMax(-upperRight);
}

void TextFitterWithOffsets::Describe(TypeDescription<TextFitterWithOffsets> type) {
    using Self = TextFitterWithOffsets;
    type.Base<Component>()
        .Fields<&Self::dynamicTransform, &Self::textToFitTo, &Self::minimumDimensions, &Self::maximumDimensions,
                &Self::paddingLeft, &Self::paddingRight, &Self::paddingTop, &Self::paddingBottom,
                &Self::horizontalMargin, &Self::verticalMargin>();
}
DESCRIBED_TYPE(TextFitterWithOffsets, "Tarrowby.TextFitterWithOffsets")

}
