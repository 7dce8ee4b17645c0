/*
 * Fills the popup from the first listed timebox that is active, and starts its countdown. Setup
 * looks for that timebox, lets ShowEvent choose the picture and texts, tells the manager that the
 * player has now been told, and turns the raycaster on. OnNextButton undoes the blocking and lets
 * the boosters animate before the tutorial moves on. If no timebox is active, Setup changes
 * nothing.
 */
#include "Game/RewardBoost/BoostARewardPopup.h"

#include "Game/Events/BoosterEvents.h"
#include "Game/Hud/TextUpdaters.h"
#include "Game/RewardBoost/IBoostARewardManager.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using Norvex::Services;

void BoostARewardPopup::Setup() {
    const auto running = std::ranges::find_if(timeboxEventIDs, [](const std::string &id) {
        return Norvex::ServiceRef<Norvex::ITimeboxService>()->GetEvent(id)->IsActive();
    });
    if (running == timeboxEventIDs.end())
        return;
    ShowEvent(*running);
    // Reached only when a boost has been found, so the count of wins until the next reminder
    // doesn't restart for a popup without one.
    if (const Norvex::ServiceRef<IBoostARewardManager> manager; manager)
        manager->ResetStoredData();
    // Both updates must follow ShowEvent, which gives the updater the name of the timebox.
    timerUpdater->UpdateState();
    timerUpdater->UpdateText();
    raycaster->SetActive(true);
}

void BoostARewardPopup::ShowEvent(const std::string &id) {
    const struct {
        std::string_view id;
        std::string titleKey;
        Sprite *picture;
    } looks[] = {{"BoostACoin", "boost_a_coin", coinSprite.Get()},
                 {"BoostAMove", "boost_a_move", moveSprite.Get()},
                 {"BoostATicket", "boost_a_ticket", ticketSprite.Get()}};
    // An id that isn't in the table leaves the picture, texts and timer as they are. "BoostACoin"
    // takes its title from "boost_a_coin" and its description from
    // "boost_a_coin_popup_body_text_v2".
    for (const auto &look : looks) {
        if (look.id != id)
            continue;
        mainImage->SetSprite(look.picture);
        title->SetText(Services::Translation()->Translate(look.titleKey));
        description->SetText(Services::Translation()->Translate(look.titleKey + "_popup_body_text_v2"));
        timerUpdater->unlimitedBoosterName = id;
    }
}

void BoostARewardPopup::OnNextButton() {
    Services::Event()->Dispatch<BoostARewardPreGameTweenEvent>();
    raycaster->SetActive(false);
    TutorialPopup::OnNextButton();
}

void BoostARewardPopup::Describe(TypeDescription<BoostARewardPopup> type) {
    using Self = BoostARewardPopup;
    type.Base<TutorialPopup>()
        .Fields<&Self::title, &Self::description, &Self::timerUpdater, &Self::raycaster, &Self::mainImage,
                &Self::coinSprite, &Self::ticketSprite, &Self::moveSprite, &Self::timeboxEventIDs>();
}
DESCRIBED_TYPE(BoostARewardPopup, "Tarrowby.BoostARewardPopup")

}
