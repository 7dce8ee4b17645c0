#pragma once

#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialsQuestModels.h"
#include "Game/UI/CanvasViewType.h"
#include "Game/UI/Sprites/ImageExtensions.h"
#include "Game/UI/Validators/Cooldowns.h"

namespace Hostside {
class Button;
class ClipPlayer;
class Label;
}

// The popup for the first version of the daily specials. It shows each task as locked, running or complete.
namespace Tarrowby {

class BaseDailySpecialsDefinition;
class DailySpecialsQuestNode;

struct DailySpecialsPopupConfig : PlainEventPopupConfig<CanvasViewType::DAILY_SPECIALS> {
    DailySpecialsPopupConfig() { ID = "ds_main"; }
    static void Describe(TypeDescription<DailySpecialsPopupConfig> type) { type.Base<EventPopupConfig>(); }
};

class DailySpecialsPopup final : public BaseAutoRotatingEventPopup<DailySpecialsPopupConfig> {
public:
    Norvex::IQuestModel *QuestModel() const { return dynamic_cast<Norvex::IQuestModel *>(Model()); }
    // In milliseconds.
    void TimeLeft(const Delegate<void(int64_t)> &callback) const { callback(Model() ? Model()->TimeLeft() : 0); }
    void OnShowComplete() override;

    static void Describe(TypeDescription<DailySpecialsPopup> type);

protected:
    void OnCreated() override;
    bool Setup() override;

private:
    // The caption of the button that leads to the next level; after a won level, to that level's result.
    Ref<Label> playText;
    // Begins with the first popup, however it was opened: it keeps the rules away, which are this same popup.
    Ref<CooldownDefinition> rulesCooldown;
    std::vector<Ref<DailySpecialsQuestNode>> dsQuestNodes;
};

// The view of a task in one of its states.
class BaseUIDailySpecialsQuest : public Norvex::CoreBehaviour {
public:
    Norvex::RewardInfoData Reward() const;

    virtual void Activate();
    virtual void Animate() {}
    virtual void Reset();

    static void Describe(TypeDescription<BaseUIDailySpecialsQuest> type);

protected:
    void PopulateData();
    virtual void PopulateBadge() {}
    virtual void PopulateTitle();
    virtual void PopulateRewards() {}
    virtual void PopulateDescription();
    void LoadBadge(Image *badge);

    // Null for a task that can't be read.
    BaseDailySpecialsDefinition *definition = nullptr;
    Ref<DailySpecialsSubQuestModel> questModel;
    Ref<Label> title, description;
    Ref<Transform> rewardsContainer;

private:
    LatestSprite badgeSprite;
};

class DailySpecialsQuestLocked final : public BaseUIDailySpecialsQuest {
public:
    static void Describe(TypeDescription<DailySpecialsQuestLocked> type);

protected:
    void PopulateTitle() override;
    void PopulateDescription() override;
};

// The view of a running task. Its bar fills from where the player saw it last. When the bar is full, the view of the
// complete task takes over.
class DailySpecialsQuestInProgress final : public BaseUIDailySpecialsQuest {
public:
    void Activate() override;
    void Animate() override;
    void Reset() override;

    static void Describe(TypeDescription<DailySpecialsQuestInProgress> type);

protected:
    void PopulateBadge() override;
    void PopulateRewards() override;

private:
    Routine AnimateProgress();
    void CompleteAnimation();

    // Lets testers change what has been counted for the task.
    void CreateDebugControls();
    int32_t DebugValue() const;
    void SetDebugValue(int32_t value);
    void Regenerate();

    Ref<Image> badge, fill;
    Ref<Label> percent;
    Ref<Label> prizeLabel;
    Ref<SceneObject> prizeItem;
    Ref<DailySpecialsQuestNode> parentNode;
    Ref<ClipPlayer> animationComponent;
    Ref<Transform> debugPlusButtonTransform, debugMinusButtonTransform, debugTextBoxTransform,
        debugRegenButtonTransform;

    Ref<Label> rewardLabel;
    Ref<SceneObject> rewardItem;
    LatestSprite rewardIcon;
    bool hasDebugControls = false;
    Routine animation;
};

class DailySpecialsQuestComplete final : public BaseUIDailySpecialsQuest {
public:
    void Activate() override;
    void OnClaimButtonClicked();

    static void Describe(TypeDescription<DailySpecialsQuestComplete> type);

protected:
    void PopulateBadge() override { LoadBadge(badge.Get()); }
    void PopulateRewards() override;

private:
    void ShowClaimButton(bool isShown);

    Ref<Image> badge;
    Ref<Button> claimButton;
};

// Shows one task, whose quest has the id subQuestId.
class DailySpecialsQuestNode final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override;
    void UpdateNodeState();
    void Animate();
    // Returns the quest with the id subQuestId. Throws if there is none.
    DailySpecialsSubQuestModel *GetSubQuestModel() const;
    DailySpecialsSubQuestModel *QuestModel() const { return questModel.Get(); }

    static void Describe(TypeDescription<DailySpecialsQuestNode> type);

protected:
    void OnCreated() override;

private:
    void Show(BaseUIDailySpecialsQuest &view);

    Ref<DailySpecialsQuestLocked> locked;
    Ref<DailySpecialsQuestInProgress> inProgress;
    Ref<DailySpecialsQuestComplete> complete;
    std::string subQuestId;

    Ref<Norvex::IQuestModel> mainQuestModel;
    Ref<DailySpecialsSubQuestModel> questModel;
    Ref<BaseUIDailySpecialsQuest> activeNode;
};

}
