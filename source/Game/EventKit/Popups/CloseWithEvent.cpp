/*
 * Watches an open popup frame by frame and closes it when its event has gone, and tells quests
 * whose time is up from those that have no end.
 */
#include "Game/EventKit/Popups/CloseWithEvent.h"

#include "Game/Events/GameSpecificBlockadeType.h"

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/Popup.h"
#include "Foundation/Lenient.h"
#include "GameServices/quest/QuestConstants.h"

namespace Tarrowby {

using namespace Norvex;

static Routine WaitForEnd(Ref<AbstractPopup> popup, Ref<IEventModel> model) {
    // Identifies this showing of the popup: if the same object opens again with another
    // configuration, the routine ends instead of closing the new one. Holding the pointer keeps
    // its address from being reused.
    const std::shared_ptr<PopupConfig> config = popup->Config();
    while (popup && popup->IsOpen() && popup->Config() == config) {
        if (!model && Services::Popup()->CurrentPopup() == popup.Get() &&
            !Services::Blockade()->IsBlocked(int(GameSpecificBlockadeType::StoreProductInput)))
            popup->Close();
        co_await NextFrame();
    }
}

void CloseWithEvent(AbstractPopup &popup, IEventModel *model) {
    Services::Async()->StartRoutine(WaitForEnd(&popup, model));
}

bool HasTimeRunOut(const IEventModel &model) {
    const auto *quest = dynamic_cast<const IQuestModel *>(&model);
    // Only an active quest counts as endless, and only if its variables hold no expiry.
    const bool isEndless =
        quest && quest->IsActive() &&
        !DictionaryAt(quest->StateObject(), gs::quest::QuestConstants::Vars).Has(gs::quest::QuestConstants::ExpiresAt);
    return model.TimeLeft() < 1 && !isEndless;
}

}
