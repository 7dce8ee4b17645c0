/*
 * Introduces the walk in a popup and can take the player into its world. Initialize sets up texts,
 * pictures and timer from the popup's configuration; the ticker then keeps the timer current from
 * OnShowComplete until OnHideComplete. The model is changed on the way: the time of the popup is
 * noted in Initialize, and the tutorial is marked as completed once the popup is fully shown.
 */
#include "Game/LiveEvents/IslandStroll/BiscaneWalkPopup.h"

#include "Game/LiveEvents/IslandStroll/BiscaneWalkQuestModel.h"
#include "Game/Map/Island/BaseIsland.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/UI/Text/LabelTextUtility.h"

#include "Engine/Services/SecondTicker.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Null if the popup has no model or one of another kind; the callers then leave out the walk's
// part.
BiscaneWalkQuestModel *BiscaneWalkPopup::Walk() const { return dynamic_cast<BiscaneWalkQuestModel *>(Model()); }

void BiscaneWalkPopup::Initialize() {
    if (Walk())
        Walk()->SetIntroPopupSeenAt(DateTimeUtil::GetUnixTime());
    LabelTextUtility::SetKey(titleText, Config().title);
    LabelTextUtility::SetKey(descriptionText, Config().descriptionKey);
    LabelTextUtility::SetKey(affirmativeText, Config().affirmativeKey);
    basketImageObj->SetActive(!Config().showVwIslandBg);
    // The island's picture stays hidden until its sprite has arrived, and for good if the load
    // brings none.
    imageMapObj->SetActive(false);
    if (Config().showVwIslandBg)
        BaseIsland::LoadPreLevelSprite(Delegate(this, &BiscaneWalkPopup::OnPreLevelSpriteLoaded));
    timer->SetActive(Config().showTimer);
    UpdateTimerText();
}

void BiscaneWalkPopup::OnPreLevelSpriteLoaded(const Ref<Sprite> &sprite) {
    if (!sprite)
        return;
    imageMapObj->SetActive(true);
    bgImage->SetSprite(sprite.Get());
}

void BiscaneWalkPopup::OnShowComplete() {
    if (Walk()) {
        SecondTicker::Follow({this, &BiscaneWalkPopup::UpdateTimerText});
        Walk()->SetTutorialCompleted(1);
    }
    BasePopup::OnShowComplete();
}

void BiscaneWalkPopup::OnHideComplete() {
    // Names the same object and method as Follow, so that the ticker stops calling a popup that is
    // hidden.
    SecondTicker::Leave({this, &BiscaneWalkPopup::UpdateTimerText});
    BasePopup::OnHideComplete();
}

void BiscaneWalkPopup::UpdateTimerText() {
    // The time left is kept from falling below 0, so a walk that ends while the popup is open
    // shows 0.
    if (Walk())
        timerText->SetText(TimeFormat::FormattedTimeUnderDayCutoffFromMS(std::max<int64_t>(Walk()->TimeLeft(), 0), 3));
}

void BiscaneWalkPopup::LoadBiscaneWalkWorld() {
    ServiceRef<User>()->GetComponent<ILevelProgressionManager>()->SwitchModel(WorldType::BISCANE_WALK, false, true);
}

void BiscaneWalkPopup::Describe(TypeDescription<BiscaneWalkPopup> type) {
    using Self = BiscaneWalkPopup;
    type.Base<BasePopup>()
        .Fields<&Self::basketImageObj, &Self::imageMapObj, &Self::bgImage, &Self::titleText, &Self::descriptionText,
                &Self::affirmativeText, &Self::timerText, &Self::timer>()
        .Methods<&Self::LoadBiscaneWalkWorld>();
}
DESCRIBED_TYPE(BiscaneWalkPopup, "Tarrowby.BiscaneWalkPopup")

}
