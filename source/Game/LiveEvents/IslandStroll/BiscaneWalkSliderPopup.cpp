/*
 * Shows the walk's slider popup if its quest can be found, and closes it on a click reported by
 * the canvas overlay. Setup adds the click handler as its last step and Close removes it, so the
 * two have to stay paired.
 */
#include "Game/LiveEvents/IslandStroll/BiscaneWalkSliderPopup.h"

#include "Game/LiveEvents/IslandStroll/IBiscaneWalkQuestModel.h"
#include "Game/UI/Text/LabelTextUtility.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Screens/CanvasOverlay.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

bool BiscaneWalkSliderPopup::Setup() {
    const ServiceRef<IQuestModelManager> quests;
    // A missing manager and an unknown quest id are handled alike. Failing here comes before the
    // click handler is added, so nothing has to be undone.
    if (!quests || !quests->GetById<IBiscaneWalkQuestModel>(Config().ID)) {
        Services::GetLogger<BiscaneWalkSliderPopup>().Error("BiscaneWalkQuest Model is null for quest id {0}",
                                                            Config().ID);
        return false;
    }
    // Without a key the label keeps the text it already has.
    if (!Config().descriptionKey.empty())
        SetText(descriptionText, Services::Translation()->Translate(Config().descriptionKey));
    ServiceRef<CanvasOverlay>()->OnClick.Add(Delegate(this, &BiscaneWalkSliderPopup::OnCanvasOverlayClick));
    return true;
}

void BiscaneWalkSliderPopup::Close() {
    // Has to name the same object and method as the Add in Setup, or the handler would stay on the
    // overlay after the popup has closed.
    ServiceRef<CanvasOverlay>()->OnClick.Remove(Delegate(this, &BiscaneWalkSliderPopup::OnCanvasOverlayClick));
    BasePopup::Close();
}

void BiscaneWalkSliderPopup::SetText(const Ref<Label> &text, std::string_view replacement) {
    LabelTextUtility::SetText(text, replacement);
}

void BiscaneWalkSliderPopupConfig::Describe(TypeDescription<BiscaneWalkSliderPopupConfig> type) {
    type.Base<EventPopupConfig>().Fields<&BiscaneWalkSliderPopupConfig::descriptionKey>();
}
void BiscaneWalkSliderPopup::Describe(TypeDescription<BiscaneWalkSliderPopup> type) {
    type.Base<BasePopup>().Fields<&BiscaneWalkSliderPopup::descriptionText>();
}
DESCRIBED_TYPE(BiscaneWalkSliderPopupConfig, "Tarrowby.BiscaneWalkSliderPopupConfig")
DESCRIBED_TYPE(ScriptableEventPopupConfig<BiscaneWalkSliderPopupConfig>,
               "Tarrowby.ScriptableBiscaneWalkProgressSliderPopupConfig")
DESCRIBED_TYPE(BiscaneWalkSliderPopup, "Tarrowby.BiscaneWalkSliderPopup")

}
