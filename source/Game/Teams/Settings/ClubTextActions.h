#pragma once

#include "Game/Teams/Widgets/ClubsWidgets.h"

#include "Hostside/Canvas/TextField.h"
#include "Hostside/Text/Label.h"

// The widgets that change the texts of the player's team.
namespace Tarrowby {

// Edits one of the team's texts: limits and shows its length, and sends it when told to. Forms that share this widget
// call SetInputField before they are shown.
class ClubTextAction : public ClubsActionUIWidget {
public:
    // Whether loading the team puts its text into the field. What the player has written there is never replaced.
    bool AllowUpdateInputOnUserSet = false;

    void SetInputField(TextField *input);
    // Whether the player has changed the text in the field.
    bool HasNewText() const { return hasNewText; }
    void SetCharacterLimit(Label *counter) { characterLimitText = counter; }
    void ClubUserSet(const ClubUserWrapper &user) override;

    static void Describe(TypeDescription<ClubTextAction> type);

protected:
    using Future = ClubsServiceWrapper::Future<ClubsSdk::Club>;

    Request Run() override;
    void OnTextChange();
    void ShowCount(std::string_view text);

    // The text to send, and the request that sends it.
    virtual std::string &Cache() = 0;
    virtual Future Send(const std::string &text) = 0;
    virtual std::string_view SuccessStatus() const { return "Set Description to : "; }
    virtual const std::string &TextOf(const ClubsSdk::Club &club) const = 0;
    virtual int32_t Maximum() const = 0;
    virtual int32_t ShownMaximum() const { return Maximum(); }

private:
    Ref<TextField> inputField;
    Ref<Label> characterLimitText;
    bool hasNewText = false;
};

class SetClubNameAction final : public ClubTextAction {
public:
    std::string cachedName;

    void SubmitName() { ExecuteAction(); }
    void OnNameTextChange() { OnTextChange(); }

    static void Describe(TypeDescription<SetClubNameAction> type);

protected:
    std::string &Cache() override { return cachedName; }
    Future Send(const std::string &text) override { return ClubsServiceWrapper().ChangeName(text); }
    const std::string &TextOf(const ClubsSdk::Club &club) const override { return club.Name; }
    int32_t Maximum() const override;
};

class SetClubDescriptionAction final : public ClubTextAction {
public:
    std::string cachedDescription;

    void SubmitDescription() { ExecuteAction(); }
    void OnDescTextChange() { OnTextChange(); }

    static void Describe(TypeDescription<SetClubDescriptionAction> type);

protected:
    std::string &Cache() override { return cachedDescription; }
    Future Send(const std::string &text) override { return ClubsServiceWrapper().ChangeDescription(text); }
    const std::string &TextOf(const ClubsSdk::Club &club) const override { return club.Description; }
    int32_t Maximum() const override;
};

// Changes the daily message, which the service calls the motto.
class SetClubDailyMessageAction final : public ClubTextAction {
public:
    std::string cachedMessage;

    void SubmitMotto() { ExecuteAction(); }
    void OnMessageChange() { OnTextChange(); }

    static void Describe(TypeDescription<SetClubDailyMessageAction> type);

protected:
    std::string &Cache() override { return cachedMessage; }
    Future Send(const std::string &text) override { return ClubsServiceWrapper().ChangeMotto(text); }
    std::string_view SuccessStatus() const override { return "Set Message to : "; }
    const std::string &TextOf(const ClubsSdk::Club &club) const override { return club.Motto; }
    int32_t Maximum() const override;
    // The limit that the counter shows, whatever the configuration allows.
    int32_t ShownMaximum() const override { return 30; }
};

}
