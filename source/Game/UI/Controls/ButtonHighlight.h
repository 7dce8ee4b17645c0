#pragma once

#include "Hostside/Canvas/Image.h"

namespace Tarrowby {

// Lightens an image or takes its colours out, if its material supports that, as "drawing/FlashMaterial" does.
class ButtonHighlight final : public Component {
public:
    // From 0 to 1. A new amount is shown at the next update.
    float HighlightAmount() const { return highlightAmount; }
    void SetHighlightAmount(float amount) { highlightAmount = amount; }
    float DesaturateAmount() const { return desaturateAmount; }
    void SetDesaturateAmount(float amount) { desaturateAmount = amount; }
    void UpdateHighlight();

    void OnFieldsChanged() override { UpdateHighlight(); }
    static void Describe(TypeDescription<ButtonHighlight> type);

protected:
    void OnCreated() override;

private:
    Ref<Image> image;
    float highlightAmount = 0;
    float desaturateAmount = 0;

    bool isFlashable = false;
};

}
