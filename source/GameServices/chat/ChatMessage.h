#pragma once

#include "GameServices/OptionalText.h"

namespace gs::chat {

enum class ChatMessageType : int32_t {
    DISCONNECT,
    TEXT,
    GIFT_REQUEST,
    GIFT_RECEIVE,
    SYSTEM,
    CLAN_REQUEST,
    CLAN_INVITE,
    CLAN_UNINVITE,
    CLAN_ACCEPT,
    CLAN_REJECT,
    CLAN_JOIN,
    CLAN_LEAVE,
    CLAN_KICK,
    CLAN_BAN,
    CLAN_UNBAN,
    CLAN_PROMOTE,
    CLAN_DEMOTE,
    CLAN_CREATE,
    GIFT_ACCEPT
};

struct ChatMessage {
    // Members that the tree lacks stay empty.
    static ChatMessage From(const Dictionary &tree);
    Dictionary asJSONValue() const;

    // In epoch milliseconds.
    int64_t Timestamp = 0;
    ChatMessageType Tag = ChatMessageType::DISCONNECT;
    // The sender's id and name.
    OptionalText Source;
    OptionalText Name;
    // The room, as "GAME.TOPIC".
    OptionalText Dest;
    OptionalText Body;
    // The ids of a gift and of its request.
    OptionalText Item;
    OptionalText Request;
    // The player whom the message is about.
    OptionalText User;
    // Data of the game's own.
    OptionalText UserTag;
    Value UserData;
    OptionalText Language;
};

}
