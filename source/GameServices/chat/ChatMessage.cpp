/*
 * Translates chat messages between ChatMessage and the short keys of the JSON tree. Both
 * directions walk the same table for the plain texts, so a new text needs one row there; the time,
 * type, user data and language are handled by hand.
 */
#include "GameServices/chat/ChatMessage.h"

#include "Foundation/Lenient.h"

namespace gs::chat {

namespace {

struct MessageText {
    std::string_view key;
    OptionalText ChatMessage::*field;
    // Writes the key even if the text is missing or empty. The other texts are left out then, so
    // an empty Item comes back as a missing one.
    bool isAlwaysWritten = false;
};
constexpr MessageText MESSAGE_TEXTS[] = {
    {"s", &ChatMessage::Source, true}, {"n", &ChatMessage::Name, true}, {"d", &ChatMessage::Dest, true},
    {"b", &ChatMessage::Body, true},   {"i", &ChatMessage::Item},       {"r", &ChatMessage::Request},
    {"u", &ChatMessage::User},         {"ut", &ChatMessage::UserTag},
};

}

ChatMessage ChatMessage::From(const Dictionary &tree) {
    // A tree without "t" gives DISCONNECT, the type with number 0. Numbers outside the enumeration
    // are kept as they are.
    ChatMessage message{.Timestamp = Lenient<int64_t>(tree, "ts").value_or(0),
                        .Tag = ChatMessageType(Lenient<int32_t>(tree, "t").value_or(0)),
                        .UserData = ValueAt(tree, "ud"),
                        .Language = Lenient<std::string>(tree, "l")};
    for (const MessageText &text : MESSAGE_TEXTS)
        message.*text.field = Lenient<std::string>(tree, text.key);
    return message;
}

Dictionary ChatMessage::asJSONValue() const {
    const Dictionary tree{{"ts", Timestamp}, {"t", int32_t(Tag)}};
    for (const MessageText &text : MESSAGE_TEXTS)
        if (const OptionalText &value = this->*text.field; text.isAlwaysWritten || (value && !value->empty()))
            tree.Set(text.key, ToValue(value));
    if (!UserData.IsNull())
        tree.Set("ud", UserData);
    if (Language && !Language->empty())
        tree.Set("l", *Language);
    return tree;
}

}
