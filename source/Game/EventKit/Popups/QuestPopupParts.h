#pragma once

#include "Game/EventKit/Quests/IBaseQuestModel.h"
#include "Game/UI/Sprites/ImageExtensions.h"
#include "Game/UI/Timers/TimeLeftDisplays.h"

#include "Engine/UI/Controls/FillImages.h"

// Parts of popups that show one quest, which they get from the BaseQuestModelComponentDriver above them.
namespace Tarrowby {

class QuestBindableComponent : public Norvex::BindableModelComponent<IBaseQuestModel *> {
public:
    void Setup(IBaseQuestModel *const &data) override { quest = data; }

    static void Describe(TypeDescription<QuestBindableComponent> type);

protected:
    Ref<IBaseQuestModel> quest;
};

// How long a quest still runs. It warns when its QuestExpirationWarning says so.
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

// Like a clock.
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
    // It shows the first quest of the class of this name, if there is one, whatever it is given.
    bool overrideEventType = false;
    std::string eventType;
    // Of a text with a place for the time; it may be empty.
    std::string textKey;
};

// For a quest that comes again: says something else once its rewards have been granted.
class RecurringQuestTimeLeft : public QuestTimeLeft {
public:
    static void Describe(TypeDescription<RecurringQuestTimeLeft> type);

protected:
    virtual std::string CompletedTextUiString() { return TextUiString(); }
    void UpdateTextUi() override;
};

// The same with two texts in place of the time. They are translated once.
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

// One of the quest's rewards. They are ordered by the "order" in their data.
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

// Moves along a meter, with the number that has been reached.
class PopupQuestPointer final : public Component {
public:
    // By that part of the meter's width.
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

// Shows one text of a list, and another one each time that it is asked to.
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
