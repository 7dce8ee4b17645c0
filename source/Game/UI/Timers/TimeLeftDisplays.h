#pragma once

#include "Game/EventKit/Quests/IBaseQuestModel.h"

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/LiveEvents/ILowTimeProvider.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/UI/Controls/Looks.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

// Components that show how long an event still runs, and warn when little time is left. A driver or a screen sets their
// model. While bound, they update once a second.
namespace Tarrowby {

template <typename Model>
class TimeLeftDisplay : public Norvex::BindableModelComponent<Model *> {
public:
    void Setup(Model *const &newModel) override { model = newModel; }
    void Bind() override {
        Tick();
        Norvex::SecondTicker::Follow({this, &TimeLeftDisplay::Tick});
    }
    void Unbind() override { Norvex::SecondTicker::Leave({this, &TimeLeftDisplay::Tick}); }

protected:
    // Called once a second while there is a model.
    virtual void OnSecond() = 0;

    Ref<Model> model;

private:
    void Tick() {
        if (model)
            OnSecond();
    }
};

// A text on a bar. Both look different when little time is left.
template <typename Model>
class TimeLeftBanner : public TimeLeftDisplay<Model> {
public:
    void Unbind() override;
    static void Describe(TypeDescription<TimeLeftBanner> type);

protected:
    void OnSecond() override;
    virtual void SetTextTimeLeft();

    Ref<Label> textUi;
    Ref<Image> baseBarImage;
    Color defaultColor = Color::White;
    Ref<Material> defaultMaterial;
    Color colorOnLowTime = Color::White;
    Ref<Material> materialOnLowTime;
    // Optional. Has the looks "running", "low" and "ended", for a banner that changes more than its colours.
    Ref<Norvex::Looks> looks;

    // A part of the model, so it is only valid as long as the model exists.
    const Norvex::ILowTimeProvider *lowTimeProvider = nullptr;
};

class StandardizedEventModelTimeLeftBanner : public TimeLeftBanner<Norvex::IEventModel> {
public:
    void Setup(Norvex::IEventModel *const &eventModel) override;
    void Bind() override;
    // Also forgets the model, so Setup must be called before the next Bind.
    void Unbind() override;

    static void Describe(TypeDescription<StandardizedEventModelTimeLeftBanner> type);
};

// After the event's end, this banner is only shown if the player has taken part.
class LeaderboardEventGemPvpTimeLeftBanner final : public StandardizedEventModelTimeLeftBanner {
public:
    static void Describe(TypeDescription<LeaderboardEventGemPvpTimeLeftBanner> type);

protected:
    void SetTextTimeLeft() override;

private:
    Ref<SceneObject> timeLeftBannerObj;
};

// A banner with a quest's time left. If defaultMaterial isn't set, the first Bind takes the default colour from the
// bar, and the default material from the text.
class StandardizedQuestTimeLeft final : public TimeLeftBanner<IBaseQuestModel> {
public:
    void Bind() override;

    static void Describe(TypeDescription<StandardizedQuestTimeLeft> type);

private:
    bool hasDefaults = false;
};

class StandardizedPvpTimeLeftComponent final : public TimeLeftDisplay<Norvex::IEventModel> {
public:
    static constexpr std::string_view END_KEY = "Badge_end";

    static void Describe(TypeDescription<StandardizedPvpTimeLeftComponent> type);

protected:
    void OnSecond() override { TryUpdateTimeText(); }

private:
    void TryUpdateTimeText();

    Ref<Label> timerText;
    Ref<Image> timerBackgroundImage;
    Color timerNormalBackgroundColor = Color::White;
    Color timerLowTimeBackgroundColor = Color::White;
};

// Shows an achievement's time left. The achievement's configuration sets when the warning begins.
class AchievementTimeLeft final : public TimeLeftDisplay<Norvex::IEventModel> {
public:
    void Setup(Norvex::IEventModel *const &achievement) override;
    void Bind() override;
    bool HasValidModel() const { return bool(model); }

    static void Describe(TypeDescription<AchievementTimeLeft> type);

protected:
    void OnSecond() override;

private:
    std::string TimeText() const;
    bool IsAboutToExpire() const;

    Ref<Label> textUi;
    Ref<Image> backgroundImage;
    Ref<Sprite> normalBackground;
    Ref<Sprite> warningBackground;
    // Whether to show the first achievement of the class eventType, if there is one, instead of the given one.
    bool overrideEventType = false;
    std::string eventType;
    // The key of a text with a placeholder for the time; may be empty.
    std::string textKey;
    std::string configId = "expireWarning";
    int32_t defaultWarningSeconds = 3600;
    std::string timeEndedKey = "timerDoneES";

    std::string endTextUiString;
};

}
