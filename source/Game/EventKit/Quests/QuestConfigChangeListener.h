#pragma once

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Foundation/Signal.h"

#include <memory>

namespace gs::configuration {
struct ConfigChangedArgs;
}

namespace Tarrowby {

// A component by which a quest's model learns that the definitions of quests have changed.
class IQuestConfigChangeListener {
public:
    virtual ~IQuestConfigChangeListener() = default;
    virtual void SubscribeToQuestConfigChange(const Norvex::IQuestModel &questModel, const Action &callback) = 0;
    virtual void UnsubscribeFromQuestConfigChange() = 0;
};

// Calls the model back at the end of the frame, once for each change.
class QuestConfigChangeListener final : public DataAsset, public IQuestConfigChangeListener {
public:
    void SubscribeToQuestConfigChange(const Norvex::IQuestModel &questModel, const Action &callback) override;
    void UnsubscribeFromQuestConfigChange() override;

    static void Describe(TypeDescription<QuestConfigChangeListener> type);

private:
    using Change = std::shared_ptr<gs::configuration::ConfigChangedArgs>;

    void OnClientConfigChange(const Change &change);
    void FilterAndInvokeChanged(const Change &change) const;

    Action questConfigChanged;
};

struct QuestsConfigNodeLogger {
    // Writes all that the live configuration has under "quests" into the log, as a warning.
    static void Log();
};

}
