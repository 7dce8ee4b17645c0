#pragma once

#include "Foundation/Curve.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Lifts, turns and scales the characters of a label along curves: an arch, or a wave that runs through the text.
class TextTransformer final : public Component {
public:
    void TransformText();
    void StartTransformerRoutine();
    void StopTransformerRoutine() { routine.Stop(); }

    static void Describe(TypeDescription<TextTransformer> type);

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override { StopTransformerRoutine(); }

private:
    // A repeating curve over the width of the text area. Its timeScale and timeOffset are added to those of the
    // component.
    struct TextTransformData {
        AnimationCurve animCurve;
        float curveMultiplier = 1;
        float valueOffset = 0;
        float timeScale = 0;
        float timeOffset = 0;

        static void Describe(TypeDescription<TextTransformData> type);
    };

    // The curve's value at a position from 0, the left of the area, to 1, its right.
    float ValueAt(const TextTransformData &data, float place) const;
    Routine TransformTextRoutine();

    Ref<RectTransform> rectTransform;
    Ref<Label> textComponent;
    TextTransformData positionY;
    bool alignToCurve = false;
    TextTransformData scaleY;
    bool uniformScale = false;
    float timeScale = 0;
    float timeOffset = 0;
    bool isAnimated = false;
    float loopsPerMin = 0;

    float animOffset = 0;
    float elapsedTime = 0;
    Routine routine;
};

}
