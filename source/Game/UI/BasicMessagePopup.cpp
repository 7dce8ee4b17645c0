#include "Game/UI/BasicMessagePopup.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

static void Show(Label &label, SceneObject &part, const std::string &key) {
    const auto translation = Norvex::Services::Translation();
    label.SetText(translation ? translation->Translate(key) : key);
    part.SetActive(!key.empty());
}

bool BasicMessagePopup::Setup() {
    const BasicMessagePopupConfig &config = Config();
    Show(*title, *title->Host(), config.title);
    Show(*mainText, *mainText->Host(), config.mainText);
    Show(*affirmativeText, *affirmativeButton, config.affirmativeText);
    closeButton->SetActive(config.hasCloseButton);
    return true;
}

void BasicMessagePopup::Describe(TypeDescription<BasicMessagePopup> type) {
    type.Base<BasePopup>()
        .Field<&BasicMessagePopup::title>("title")
        .Field<&BasicMessagePopup::mainText>("mainText")
        .Field<&BasicMessagePopup::affirmativeText>("affirmativeText")
        .Field<&BasicMessagePopup::affirmativeButton>("affirmativeButton")
        .Field<&BasicMessagePopup::closeButton>("closeButton");
}
DESCRIBED_TYPE(BasicMessagePopup, "Tarrowby.BasicMessagePopup")

}
