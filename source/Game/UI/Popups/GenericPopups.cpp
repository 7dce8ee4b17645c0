/*
 * Fills the labels of popups with the texts that their configurations name. Setup does this work
 * and returns whether the popup can open; the yes-or-no popup first checks its configuration, then
 * lets the basic Setup fill the shared labels and adds its own parts. The Describe functions tie
 * each class to its base and list its fields, and the macros at the end give the classes their
 * names.
 */
#include "Game/UI/Popups/GenericPopups.h"

#include "Game/UI/Text/LabelTextUtility.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

bool BasicGenericPopup::Setup() {
    LabelTextUtility::SetKeyOrTemplate(bannerText, Config().title);
    LabelTextUtility::SetKeyOrTemplate(mainText, Config().mainText);
    LabelTextUtility::SetKeyOrTemplate(affirmativeText, Config().affirmativeText);
    return true;
}

const BasicYesNoPopupConfig *BasicYesNoPopup::YesNoConfig() const {
    // Config() of the nearer base is typed as the generic configuration, so the qualified call
    // fetches the general pointer, whose real type the cast can test.
    return dynamic_cast<const BasicYesNoPopupConfig *>(AbstractPopup::Config().get());
}

bool BasicYesNoPopup::Setup() {
    const BasicYesNoPopupConfig *question = YesNoConfig();
    // The type is checked first, so a refused popup leaves its labels untouched.
    if (!question || !BasicGenericPopup::Setup())
        return false;
    LabelTextUtility::SetKeyOrTemplate(negativeText, question->negativeText);
    titleBannerObject->SetActive(question->showTitleBanner);
    return true;
}

bool GenericAutoRotatingPopup::Setup() {
    // Both layouts are filled at once, so a rotation needs no new texts. The loop runs over
    // pointers to avoid copying the sets.
    for (const GenericTextComponentSet *labels : {&portraitTextComponents, &landscapeTextComponents}) {
        LabelTextUtility::SetKeyOrTemplate(labels->titleTextComponent, Config().title);
        LabelTextUtility::SetKeyOrTemplate(labels->mainTextComponent, Config().mainText);
        LabelTextUtility::SetKeyOrTemplate(labels->affirmativeTextComponent, Config().affirmativeText);
    }
    return true;
}

void BasicGenericPopup::Describe(TypeDescription<BasicGenericPopup> type) {
    type.Base<BasePopup>()
        .Fields<&BasicGenericPopup::bannerText, &BasicGenericPopup::mainText, &BasicGenericPopup::affirmativeText>();
}
void BasicYesNoPopup::Describe(TypeDescription<BasicYesNoPopup> type) {
    type.Base<BasicGenericPopup>()
        .Fields<&BasicYesNoPopup::titleBannerObject, &BasicYesNoPopup::negativeText>()
        .Methods<&BasicYesNoPopup::Negative>();
}
// Described on its own because both layout fields of the popup have this type.
void GenericAutoRotatingPopup::GenericTextComponentSet::Describe(TypeDescription<GenericTextComponentSet> type) {
    using Self = GenericTextComponentSet;
    type.Fields<&Self::titleTextComponent, &Self::mainTextComponent, &Self::affirmativeTextComponent>();
}
void GenericAutoRotatingPopup::Describe(TypeDescription<GenericAutoRotatingPopup> type) {
    using Self = GenericAutoRotatingPopup;
    type.Base<AutoRotatingPopup>().Fields<&Self::portraitTextComponents, &Self::landscapeTextComponents>();
}
void BasicAutoRotatingPopup::Describe(TypeDescription<BasicAutoRotatingPopup> type) { type.Base<AutoRotatingPopup>(); }
DESCRIBED_TYPE(BasicGenericPopup, "Tarrowby.BasicGenericPopup")
DESCRIBED_TYPE(BasicYesNoPopup, "Tarrowby.BasicYesNoPopup")
DESCRIBED_TYPE(GenericAutoRotatingPopup, "Tarrowby.GenericAutoRotatingPopup")
DESCRIBED_TYPE(BasicAutoRotatingPopup, "Tarrowby.BasicAutoRotatingPopup")

}
