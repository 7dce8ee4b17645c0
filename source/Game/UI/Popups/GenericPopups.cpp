#include "Game/UI/Popups/GenericPopups.h"

#include "Game/UI/Text/LabelTextUtility.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

bool BasicGenericPopup::Setup() {
    LabelTextUtility::SetKey(bannerText, Config().title);
    LabelTextUtility::SetKey(mainText, Config().mainText);
    LabelTextUtility::SetKey(affirmativeText, Config().affirmativeText);
    return true;
}

const BasicYesNoPopupConfig *BasicYesNoPopup::YesNoConfig() const {
    return dynamic_cast<const BasicYesNoPopupConfig *>(AbstractPopup::Config().get());
}

bool BasicYesNoPopup::Setup() {
    const BasicYesNoPopupConfig *question = YesNoConfig();
    if (!question || !BasicGenericPopup::Setup())
        return false;
    LabelTextUtility::SetKey(negativeText, question->negativeText);
    titleBannerObject->SetActive(question->showTitleBanner);
    return true;
}

bool GenericAutoRotatingPopup::Setup() {
    for (const GenericTextComponentSet *labels : {&portraitTextComponents, &landscapeTextComponents}) {
        LabelTextUtility::SetKey(labels->titleTextComponent, Config().title);
        LabelTextUtility::SetKey(labels->mainTextComponent, Config().mainText);
        LabelTextUtility::SetKey(labels->affirmativeTextComponent, Config().affirmativeText);
    }
    return true;
}

void BasicGenericPopup::Describe(TypeDescription<BasicGenericPopup> type) {
    type.Base<BasePopup>()
        .Field<&BasicGenericPopup::bannerText>("bannerText")
        .Field<&BasicGenericPopup::mainText>("mainText")
        .Field<&BasicGenericPopup::affirmativeText>("affirmativeText");
}
void BasicYesNoPopup::Describe(TypeDescription<BasicYesNoPopup> type) {
    type.Base<BasicGenericPopup>()
        .Field<&BasicYesNoPopup::titleBannerObject>("titleBannerObject")
        .Field<&BasicYesNoPopup::negativeText>("negativeText")
        .Method<&BasicYesNoPopup::Negative>("Negative");
}
void GenericAutoRotatingPopup::GenericTextComponentSet::Describe(TypeDescription<GenericTextComponentSet> type) {
    type.Field<&GenericTextComponentSet::titleTextComponent>("titleTextComponent")
        .Field<&GenericTextComponentSet::mainTextComponent>("mainTextComponent")
        .Field<&GenericTextComponentSet::affirmativeTextComponent>("affirmativeTextComponent");
}
void GenericAutoRotatingPopup::Describe(TypeDescription<GenericAutoRotatingPopup> type) {
    type.Base<AutoRotatingPopup>()
        .Field<&GenericAutoRotatingPopup::portraitTextComponents>("portraitTextComponents")
        .Field<&GenericAutoRotatingPopup::landscapeTextComponents>("landscapeTextComponents");
}
void BasicAutoRotatingPopup::Describe(TypeDescription<BasicAutoRotatingPopup> type) { type.Base<AutoRotatingPopup>(); }
DESCRIBED_TYPE(BasicGenericPopup, "Tarrowby.BasicGenericPopup")
DESCRIBED_TYPE(BasicYesNoPopup, "Tarrowby.BasicYesNoPopup")
DESCRIBED_TYPE(GenericAutoRotatingPopup, "Tarrowby.GenericAutoRotatingPopup")
DESCRIBED_TYPE(BasicAutoRotatingPopup, "Tarrowby.BasicAutoRotatingPopup")

}
