#pragma once

#include "Game/Teams/ClubsActions.h"
#include "Game/UI/Utilities/ServiceWidgets.h"

#include "Hostside/Canvas/TextField.h"

// Test controls for the chat of a team. The chat is off, so they only say what they would do.
namespace Tarrowby {

class ChatUIWidgetBase : public StatusWidget<ChatAction> {
public:
    static void Describe(TypeDescription<ChatUIWidgetBase> type);
};

class ChatActionUIWidget : public StartableWidget<ChatUIWidgetBase> {
public:
    static void Describe(TypeDescription<ChatActionUIWidget> type);
};

class ChatGetClubChannelAction final : public ChatActionUIWidget {
public:
    // Sets the club that is used while nothing is typed.
    void SetClubId(const std::string &id) { clubId = id; }

    static void Describe(TypeDescription<ChatGetClubChannelAction> type);

protected:
    Request Run() override;

private:
    Ref<TextField> clubIdText;

    std::string clubId;
};

class ChatRetrieveChannelMessagesAction final : public ChatActionUIWidget {
public:
    // 0 if what is typed isn't a number.
    int32_t QueryLimit() const;

    static void Describe(TypeDescription<ChatRetrieveChannelMessagesAction> type);

protected:
    void OnCreated() override;
    Request Run() override;

private:
    Ref<TextField> queryLimitText;

    int32_t queryLimit = 0;
};

class ChatSendChannelMessageAction final : public ChatActionUIWidget {
public:
    // The text to send if the widget has no field.
    std::string Message;

    static void Describe(TypeDescription<ChatSendChannelMessageAction> type);

protected:
    Request Run() override;

private:
    Ref<TextField> messageText;
};

}
