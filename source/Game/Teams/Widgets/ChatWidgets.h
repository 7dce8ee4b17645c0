#pragma once

#include "Game/Teams/ClubsActions.h"
#include "Game/UI/Utilities/ServiceWidgets.h"

#include "Hostside/Canvas/TextField.h"

// Test controls for the chat of a team. As long as that is off, they only say what they would do.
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
    // Counts while nothing is typed.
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
    // What is typed that is no number counts as 0.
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
    // For a widget without a field.
    std::string Message;

    static void Describe(TypeDescription<ChatSendChannelMessageAction> type);

protected:
    Request Run() override;

private:
    Ref<TextField> messageText;
};

}
