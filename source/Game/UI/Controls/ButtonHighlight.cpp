/*
 * Writes two stored amounts, highlight and desaturation, to an image's material. Setters and
 * designers' fields only change the stored values; UpdateHighlight passes both on together. It
 * does nothing until OnCreated has found that the material can show them.
 */
#include "Game/UI/Controls/ButtonHighlight.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

static const PropertyName flashAmountName("_FlashAmount");
static const PropertyName desaturateName("_Desaturate");

void ButtonHighlight::OnCreated() {
    const Material *material = image ? image->SharedMaterial() : nullptr;
    // A material with only one of the two properties counts as unsupported, so neither amount is
    // written.
    isFlashable = material && material->HasProperty(flashAmountName) && material->HasProperty(desaturateName);
    // Shows the amounts that may have been set before this component was created.
    UpdateHighlight();
}

void ButtonHighlight::UpdateHighlight() {
    if (!isFlashable || !image)
        return;
    image->Material()->SetFloat(flashAmountName, highlightAmount);
    image->Material()->SetFloat(desaturateName, desaturateAmount);
}

void ButtonHighlight::Describe(TypeDescription<ButtonHighlight> type) {
    type.Base<Component>()
        .Fields<&ButtonHighlight::image, &ButtonHighlight::highlightAmount, &ButtonHighlight::desaturateAmount>()
        .Methods<&ButtonHighlight::UpdateHighlight>();
}

DESCRIBED_TYPE(ButtonHighlight, "Tarrowby.ButtonHighlight")

}
