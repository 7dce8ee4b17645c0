#pragma once

#include "Engine/LiveEvents/AbstractEventModel.h"
#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Rewards/RewardInfo.h"

#include <map>

namespace gs::quest {
class QuestManager;
}

namespace Norvex {

class QuestModelManager;

struct QuestUtil {
    // That of the requirement that is furthest from being met: in percent, or from 0 to 1. Without any it is met.
    static float GetLowestProgress(const Dictionary &quest, bool normalized);
};

// Plays out one quest of the backend: a designers' template, copied for each quest that names its class. What it tells
// of the quest it reads from the client each time.
class AbstractQuestModel : public AbstractEventModel, public virtual IQuestModel {
public:
    // Before anything else. Derived classes call their base's.
    virtual void Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                            QuestModelManager &questModelManager);

    bool IsActive() const override;
    Dictionary Config() const override;
    Dictionary StateObject() const override;
    QuestModelState State() const override;
    // Of the requirement that is furthest from being met, from 0 to 1.
    float Progress() const override;
    // -1 for a quest that doesn't expire.
    int64_t TimeLeft() const override;

    std::vector<std::string> SubQuestIds() const override;
    // None for those without a model.
    template <typename T>
    std::map<std::string, T *> GetSubQuests() const {
        std::map<std::string, T *> quests;
        for (const std::string &subQuest : SubQuestIds())
            quests[subQuest] = Quests().GetQuestById<T>(subQuest);
        return quests;
    }
    virtual Norvex::RewardInfo RewardInfo() const;

    // All that the quest gives the player goes through here. The name tells a prize from the others of the same run,
    // such as "task-3": what another device of the player has paid under it isn't paid again. Without a source it is
    // the quest's.
    void Pay(std::string_view name, const RewardModels &rewards, int32_t seed = -1, IRewardSource *source = nullptr);

    static void Describe(TypeDescription<AbstractQuestModel> type);

protected:
    gs::quest::QuestManager &questManager() const;
    QuestModelManager &questModelManager() const;

private:
    const IQuestModelManager &Quests() const;

    gs::quest::QuestManager *manager = nullptr;
    QuestModelManager *models = nullptr;
};

}
