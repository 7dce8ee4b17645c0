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
    // Returns the progress of the requirement that is furthest from being met: in percent, or from 0 to 1 if
    // normalized. A quest without requirements counts as completed.
    static float GetLowestProgress(const Dictionary &quest, bool normalized);
};

// The game's model of one backend quest, copied from the designers' template that the quest's "className" names. Reads
// the quest's data afresh each time.
class AbstractQuestModel : public AbstractEventModel, public virtual IQuestModel {
public:
    // Called first. Subclasses must call the base class's function.
    virtual void Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                            QuestModelManager &questModelManager);

    bool IsActive() const override;
    Dictionary Config() const override;
    Dictionary StateObject() const override;
    QuestModelState State() const override;
    // The progress of the requirement that is furthest from being met, from 0 to 1.
    float Progress() const override;
    // -1 for a quest that doesn't expire.
    int64_t TimeLeft() const override;

    std::vector<std::string> SubQuestIds() const override;
    // Subquests without a model are null.
    template <typename T>
    std::map<std::string, T *> GetSubQuests() const {
        std::map<std::string, T *> quests;
        for (const std::string &subQuest : SubQuestIds())
            quests[subQuest] = Quests().GetQuestById<T>(subQuest);
        return quests;
    }
    virtual Norvex::RewardInfo RewardInfo() const;

    // Pays a prize of the quest. The prize's name, such as "task-3", must be unique within a run of the quest: a prize
    // that another device of the player has paid isn't paid again. Without a source, the quest's own source is used.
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
