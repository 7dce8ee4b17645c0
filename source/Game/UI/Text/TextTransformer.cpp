/*
 * Gives each glyph of a label a shift, a scale and an angle read from two repeating curves.
 * OnCreated makes the curves loop and has TransformText run again whenever the label's layout
 * changes. If isAnimated is set, OnEnabled also starts a coroutine that moves animOffset on and
 * transforms the text every frame until OnDisabled stops it.
 */
#include "Game/UI/Text/TextTransformer.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

void TextTransformer::OnCreated() {
    // The time passed to a curve grows with animOffset and leaves the range of its keys, so both
    // ends have to repeat.
    for (AnimationCurve *curve : {&positionY.animCurve, &scaleY.animCurve}) {
        curve->SetPreWrap(CurveWrap::Loop);
        curve->SetPostWrap(CurveWrap::Loop);
    }
    if (!textComponent)
        return;
    textComponent->LayoutChanged.Add(Delegate(this, &TextTransformer::TransformText));
    TransformText();
}

void TextTransformer::OnEnabled() {
    if (isAnimated && textComponent)
        StartTransformerRoutine();
}

void TextTransformer::StartTransformerRoutine() {
    // Two routines at once would both advance elapsedTime, and the wave would run twice as fast.
    routine.Stop();
    routine = StartRoutine(TransformTextRoutine());
}

Routine TextTransformer::TransformTextRoutine() {
    // Read once, so a new loopsPerMin needs a restart of the routine. 30 loops a minute are 0.5 a
    // second, which makes animOffset 1.5 after 3 seconds.
    const float loopsPerSecond = loopsPerMin / 60;
    for (;;) {
        elapsedTime += FrameTime::Delta();
        // After a minute, animOffset is close to loopsPerMin. If that is a whole number and the
        // curve is one unit long, starting again at 0 hardly shows.
        if (elapsedTime > 60)
            elapsedTime = 0;
        animOffset = loopsPerSecond * elapsedTime;
        TransformText();
        co_await NextFrame();
    }
}

float TextTransformer::ValueAt(const TextTransformData &data, float place) const {
    // With animOffset 0.5, no time offsets, and time scales of 1 and 0.5, the middle of the text
    // reads the curve at 0.5 + 0.5 * 1.5 = 1.25.
    const float time = animOffset + timeOffset + data.timeOffset + place * (timeScale + data.timeScale);
    return data.animCurve.Evaluate(time) * data.curveMultiplier + data.valueOffset;
}

void TextTransformer::TransformText() {
    // The width is a divisor below, so an area that has no width yet is skipped.
    if (!textComponent || !rectTransform || textComponent->Text().empty() || rectTransform->Width() <= 0)
        return;
    if (positionY.animCurve.IsEmpty() && scaleY.animCurve.IsEmpty())
        return Console::Warning("No anim curves defined in TextTransformer component of " + Name());

    // The slope of the curve is measured over this distance.
    constexpr float step = 0.0001f;
    const Rect &area = rectTransform->Rect();
    for (TextGlyph &glyph : textComponent->Glyphs()) {
        // In an area from -100 to 100, a glyph whose foot is at -50 gets the place 0.25.
        const float place = (glyph.Foot().x - area.XMin()) / area.width;
        const float height = ValueAt(positionY, place);
        const float scale = scaleY.animCurve.IsEmpty() ? 1 : ValueAt(scaleY, place);
        // The run is converted to the area's units to match the rise: at a width of 200 it is
        // 0.02, so a rise of 0.02 means 45 degrees.
        const float slope = std::atan2(ValueAt(positionY, place + step) - height, area.width * step);
        glyph.shift = {0, height};
        glyph.scale = {uniformScale ? scale : 1, scale};
        glyph.angle = alignToCurve ? slope * Math::DegreesPerRadian : 0;
    }
    // The glyphs were changed in place, so the label is told once, after the last one.
    textComponent->OnGlyphsChanged();
}

void TextTransformer::TextTransformData::Describe(TypeDescription<TextTransformData> type) {
    using Self = TextTransformData;
    type.Fields<&Self::animCurve, &Self::curveMultiplier, &Self::valueOffset, &Self::timeScale, &Self::timeOffset>();
}
void TextTransformer::Describe(TypeDescription<TextTransformer> type) {
    using Self = TextTransformer;
    type.Base<Component>()
        .Fields<&Self::rectTransform, &Self::textComponent, &Self::positionY, &Self::alignToCurve, &Self::scaleY,
                &Self::uniformScale, &Self::timeScale, &Self::timeOffset, &Self::isAnimated, &Self::loopsPerMin>();
}
DESCRIBED_TYPE(TextTransformer, "Tarrowby.TextTransformer")

}
