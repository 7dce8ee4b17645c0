#pragma once

#include "Game/UI/Templates/UITemplateComponent.h"
#include "Game/Welcome/WelcomeItems.h"

#include "Engine/LiveEvents/IEventModel.h"

namespace Norvex {
class IUIFlow;
}

namespace Tarrowby {

class WelcomeScreenEventConfig;

// A tile in the welcome screen's list, for an event or an achievement. A tap closes the screen and opens the popups of
// that event. A template may lack any of the labels and images.
class AbstractModelWelcomeItem : public TypedWelcomeItem<Norvex::IComponentHolder>,
                                 public IPointerClickHandler,
                                 public ITemplateComponentReleaser {
public:
    void Setup(Norvex::IComponentHolder &newModel) override;
    void Forget() override { model = nullptr; }
    // Shows what the model's WelcomeScreenEventConfig says, if it has one.
    void Bind() override;
    void Unbind() override {}
    const WelcomeScreenEventConfig *LayoutData() const;

    // Ignored while another tile is opening something.
    void OnPointerClick(PointerEvent &event) override;
    // Explains the event; without an explanation, does the same as a tap.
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

    // What a tap opens; may be null.
    virtual Norvex::IUIFlow *GetNextPopUpFlow() const;
    virtual void CloseCurrentPopUpOnPointerClick();
    static bool IsInputBlocked();
    // Closes the welcome screen, and begins the flow in its place, unless that is null.
    static void Dispatch(Norvex::IUIFlow *flow);

    // Null if the model is gone, or is of another class.
    template <typename T>
    T *ModelAs() const {
        return dynamic_cast<T *>(model.Get());
    }
    // Switches the object of a part on or off, if the part exists.
    template <typename Part>
    static void Switch(const Ref<Part> &part, bool isOn) {
        if (part)
            part->Host()->SetActive(isOn);
    }
    static void ShowText(const Ref<Label> &label, std::string_view text);
    // The text for the number of levels that are still to be won.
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

// A tile that counts down.
class WelcomeEventItem : public AbstractModelWelcomeItem {
public:
    void Setup(Norvex::IComponentHolder &newModel) override;
    void Bind() override;
    void Unbind() override;

    // Whether the tile has shown an event before.
    bool IsInitialized() const { return isInitialized; }
    // Whether the template wants to be shown only once, and already is.
    bool CheckForDuplicates(const Norvex::ISceneObjectDefinition<std::string> &definition) const;

    static void Describe(TypeDescription<WelcomeEventItem> type);

protected:
    // Called once a second until the event is over, or turns out to have no end.
    virtual void UpdateTimerOnSecond();
    void FollowSeconds(bool follows);
    void ShowTimeLeft(int64_t milliseconds, const std::string &text);
    void ShowExpired();

    Norvex::IEventModel *EventModel() const { return ModelAs<Norvex::IEventModel>(); }

private:
    bool disallowDuplicates = false;
    bool isInitialized = false;
};

// A tile without a countdown.
class WelcomeAchievementItem : public AbstractModelWelcomeItem {
public:
    static void Describe(TypeDescription<WelcomeAchievementItem> type);
};

}
