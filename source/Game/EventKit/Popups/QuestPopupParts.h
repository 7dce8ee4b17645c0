#pragma once

#include "Game/EventKit/Quests/IBaseQuestModel.h"
#include "Game/UI/Sprites/ImageExtensions.h"
#include "Game/UI/Timers/TimeLeftDisplays.h"

#include "Engine/UI/Controls/FillImages.h"

// Components of popups that show one quest. They get the quest from the BaseQuestModelComponentDriver above them.
namespace Tarrowby {

class QuestBindableComponent : public Norvex::BindableModelComponent<IBaseQuestModel *> {
public:
    void Setup(IBaseQuestModel *const &data) override { quest = data; }

    static void Describe(TypeDescription<QuestBindableComponent> type);

protected:
    Ref<IBaseQuestModel> quest;
};

// The base of displays for a quest's time left. They also warn when the quest's QuestExpirationWarning says so.
class BaseQuestTimeLeft : public TimeLeftDisplay<IBaseQuestModel> {
public:
    static void Describe(TypeDescription<BaseQuestTimeLeft> type);

protected:
    virtual void UpdateOnSecond() = 0;
    virtual void UpdateExpiration(bool warn) = 0;
    void OnSecond() override;
    virtual void CheckExpiration();

    Norvex::QuestModelState State() const;
};

// Shows the time left as a text.
class QuestTimeLeft : public BaseQuestTimeLeft {
public:
    void Setup(IBaseQuestModel *const &data) override;

    static void Describe(TypeDescription<QuestTimeLeft> type);

protected:
    virtual std::string TextUiString();
    virtual void UpdateTextUi();
    void UpdateOnSecond() override;
    void UpdateExpiration(bool warn) override;
    void ShowText(std::string_view text);

private:
    Ref<Label> textUi;
    Ref<Image> backgroundImage;
    Ref<Sprite> normalBackground;
    Ref<Sprite> warningBackground;
    // Whether to show the first quest of the class eventType, if there is one, in place of the given quest.
    bool overrideEventType = false;
    std::string eventType;
    // The key of a text with a placeholder for the time; may be empty.
    std::string textKey;
};

// Shows a recurring quest's time left, and another text once the rewards have been granted.
class RecurringQuestTimeLeft : public QuestTimeLeft {
public:
    static void Describe(TypeDescription<RecurringQuestTimeLeft> type);

protected:
    virtual std::string CompletedTextUiString() { return TextUiString(); }
    void UpdateTextUi() override;
};

// Shows a fixed text in place of the time, and another one once the rewards have been granted. Each is translated only
// once.
class RecurringQuestTimeLeftText final : public RecurringQuestTimeLeft {
public:
    static void Describe(TypeDescription<RecurringQuestTimeLeftText> type);

protected:
    std::string TextUiString() override { return Translated(normalText, normalTextKey); }
    std::string CompletedTextUiString() override { return Translated(completedText, completedTextKey); }

private:
    static std::string Translated(std::optional<std::string> &text, const std::string &key);

    std::string normalTextKey;
    std::string completedTextKey;
    std::optional<std::string> normalText;
    std::optional<std::string> completedText;
};

// Shows the quest's reward at rewardIndex, after sorting the rewards by the value "order" in their data.
class QuestReward final : public QuestBindableComponent {
public:
    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<QuestReward> type);

private:
    int32_t rewardIndex = 0;
    Ref<Label> rewardText;
    Ref<Image> rewardImage;
    LatestSprite icon;
};

// A pointer that moves along a meter, with the number that has been reached.
class PopupQuestPointer final : public Component {
public:
    // Moves the pointer to this part of the meter's width, from 0 to 1.
    void Offset(float offsetPercent);
    void SetAmount(float newAmount);
    void SetProgressBar(float progress);
    void SetGamePieceSprite(Sprite *sprite);

    static void Describe(TypeDescription<PopupQuestPointer> type);

protected:
    void OnCreated() override { startPosition = GetTransform()->LocalPosition(); }

private:
    Ref<Image> arrow;
    Ref<Image> gamePiece;
    Ref<Norvex::FilledSlicedImage> progressBar;
    Ref<Label> amount;
    Ref<RectTransform> parentTransform;

    Vector3 startPosition;
};

// Shows one text of a list. PickText picks again: the next text, or a random one.
class TextKeyPicker final : public Component {
public:
    void PickText();

    static void Describe(TypeDescription<TextKeyPicker> type);

protected:
    void OnCreated() override { PickText(); }

private:
    std::vector<std::string> textKeys;
    bool randomize = false;
    Ref<Label> text;

    int32_t index = 0;
};

}
