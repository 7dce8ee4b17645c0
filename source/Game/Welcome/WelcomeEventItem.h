#pragma once

#include "Game/UI/Templates/UITemplateComponent.h"
#include "Game/Welcome/WelcomeItems.h"

#include "Engine/LiveEvents/IEventModel.h"

namespace Norvex {
class IUIFlow;
}

namespace Tarrowby {

class WelcomeScreenEventConfig;

// A tile in the welcome screen's list, for an event or an achievement. A tap opens that's own popups in place of the
// screen. All parts of its template but the object itself may be missing.
class AbstractModelWelcomeItem : public TypedWelcomeItem<Norvex::IComponentHolder>,
                                 public IPointerClickHandler,
                                 public ITemplateComponentReleaser {
public:
    void Setup(Norvex::IComponentHolder &newModel) override;
    void Forget() override { model = nullptr; }
    // What the model's WelcomeScreenEventConfig says. Without one, nothing.
    void Bind() override;
    void Unbind() override {}
    const WelcomeScreenEventConfig *LayoutData() const;

    // Ignored while another tile is opening something.
    void OnPointerClick(PointerEvent &event) override;
    // How the event works; where it doesn't say, the same as a tap.
    virtual void OnInfoClick();

    static void Describe(TypeDescription<AbstractModelWelcomeItem> type);

protected:
    void OnCreated() override;
    virtual void DisableUIElements();
    virtual void BindBackgroundSprite();
    virtual void BindEventSprite() {}
    virtual void BindEventSprite(const std::string &imageKey);
    virtual void BindTitleText();
    virtual void BindDescriptionText() {}

    // What a tap opens; may be none.
    virtual Norvex::IUIFlow *GetNextPopUpFlow() const;
    virtual void CloseCurrentPopUpOnPointerClick();
    static bool IsInputBlocked();
    // Closes the welcome screen, and begins the flow in its place, if there is one.
    static void Dispatch(Norvex::IUIFlow *flow);

    // None where the model has gone or is of another class.
    template <typename T>
    T *ModelAs() const {
        return dynamic_cast<T *>(model.Get());
    }
    // The object of a part that is there.
    template <typename Part>
    static void Switch(const Ref<Part> &part, bool isOn) {
        if (part)
            part->Host()->SetActive(isOn);
    }
    static void ShowText(const Ref<Label> &label, std::string_view text);
    // The words for so many levels that are still to be won.
    static std::string LevelsToGo(int32_t levels);

    Ref<Label> eventTitle;
    Ref<Label> eventTimer;
    Ref<Label> bannerText;
    Ref<Image> backgroundImage;
    Ref<Image> bannerImage;
    Ref<Image> eventImage;

private:
    void ShowSprite(const Ref<Image> &image, const std::string &key);

    ShownModel model;
};

// One that counts down.
class WelcomeEventItem : public AbstractModelWelcomeItem {
public:
    void Setup(Norvex::IComponentHolder &newModel) override;
    void Bind() override;
    void Unbind() override;

    // It has shown an event before.
    bool IsInitialized() const { return isInitialized; }
    // The template wants to be shown once, and is.
    bool CheckForDuplicates(const Norvex::ISceneObjectDefinition<std::string> &definition) const;

    static void Describe(TypeDescription<WelcomeEventItem> type);

protected:
    // Called once a second until it says that it is over, or has none.
    virtual void UpdateTimerOnSecond();
    void FollowSeconds(bool follows);
    void ShowTimeLeft(int64_t milliseconds, const std::string &text);
    void ShowExpired();

    Norvex::IEventModel *EventModel() const { return ModelAs<Norvex::IEventModel>(); }

private:
    bool disallowDuplicates = false;
    bool isInitialized = false;
};

// It has no end to count down to.
class WelcomeAchievementItem : public AbstractModelWelcomeItem {
public:
    static void Describe(TypeDescription<WelcomeAchievementItem> type);
};

}
