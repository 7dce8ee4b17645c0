/*
 * Fills a level's mark with the translated title and description from the configuration, then lets
 * derived classes add the type text and the picture through two hooks.
 */
#include "Game/Map/Screen/BaseFtueLevelPip.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Lets a mark do without some of its labels.
static void WriteOnPip(const Ref<Label> &label, const std::string &text) {
    if (label)
        label->SetText(text);
}

void BaseFtueLevelPip::Initialize(int32_t levelNumber, IComponentHolder &) {
    const auto config = Services::Config()->Get<FtueLevelPipConfig>();
    const auto pip = config ? config->TryGetPipData(levelNumber) : nullptr;
    if (!pip)
        return;
    // Stored before the hooks below run, so that SetTypeText and SetPipImage can read it in
    // derived classes.
    ftuePipData = *pip;
    WriteOnPip(titleText, Services::Translation()->Translate(pip->titleString));
    WriteOnPip(descriptionText, Services::Translation()->Translate(pip->descriptionString));
    SetTypeText();
    SetPipImage();
}

void BaseFtueLevelPip::Reset() {
    // Clears the texts only: the image and `ftuePipData` keep what the last Initialize gave them.
    for (const Ref<Label> &label : {titleText, descriptionText, typeText})
        WriteOnPip(label, "");
}

void BaseFtueLevelPip::Describe(TypeDescription<BaseFtueLevelPip> type) {
    using Self = BaseFtueLevelPip;
    type.Base<View>().Fields<&Self::titleText, &Self::descriptionText, &Self::typeText, &Self::pipImage>();
}
DESCRIBED_TYPE(BaseFtueLevelPip, "Tarrowby.BaseFtueLevelPip")

}
