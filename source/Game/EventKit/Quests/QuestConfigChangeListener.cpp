/*
 * Forwards changes of the client's configuration to a single callback, if they touch the
 * definitions of quests. Each change is first held until the end of the frame and then filtered by
 * its modified keys. A separate helper logs the quests of the current configuration.
 */
#include "Game/EventKit/Quests/QuestConfigChangeListener.h"

#include "Engine/LiveEvents/Quests/QuestModelManager.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Json.h"
#include "Foundation/Lenient.h"
#include "GameServices/Client.h"
#include "GameServices/configuration/ConfigChangedArgs.h"

namespace Tarrowby {

using namespace Norvex;

void QuestConfigChangeListener::SubscribeToQuestConfigChange(const IQuestModel &, const Action &callback) {
    // There is room for one callback only: subscribing again replaces the one before.
    questConfigChanged = callback;
    Services::Client()->OnConfigChange.Add(Delegate(this, &QuestConfigChangeListener::OnClientConfigChange));
}

void QuestConfigChangeListener::UnsubscribeFromQuestConfigChange() {
    questConfigChanged = nullptr;
    Services::Client()->OnConfigChange.Remove(Delegate(this, &QuestConfigChangeListener::OnClientConfigChange));
}

void QuestConfigChangeListener::OnClientConfigChange(const Change &change) {
    // The lambda holds its own shared pointer, so the change is still there at the end of the
    // frame.
    Services::Async()->AtEndOfFrame({this, [this, change] { FilterAndInvokeChanged(change); }});
}

void QuestConfigChangeListener::FilterAndInvokeChanged(const Change &change) const {
    const auto carriesQuests = [](std::string_view key) {
        return key.starts_with(QuestModelManager::FULL_SYNC_CONFIG_PATH);
    };
    // Stops at the first matching key, so a change of many quests still makes one call. A null
    // change makes none.
    if (change && std::ranges::any_of(change->KeysModified, carriesQuests))
        questConfigChanged();
}

void QuestsConfigNodeLogger::Log() {
    const Dictionary quests = DictionaryAt(Services::Client()->Config(), "quests");
    // The logger is only asked for if there are quests, and the text is only built if it returns a
    // provider, since writing out the whole node can be costly.
    if (ILogProvider *log = quests ? Services::GetLogger<QuestsConfigNodeLogger>().Warn() : nullptr)
        log->Log("quests config node: " + Json::Stringify(quests));
}

void QuestConfigChangeListener::Describe(TypeDescription<QuestConfigChangeListener> type) { type.Base<DataAsset>(); }
DESCRIBED_TYPE(QuestConfigChangeListener, "Tarrowby.QuestConfigChangeListener")

}
