#pragma once

namespace gs::chat {

// Chat between players.
class ChatManager {
public:
    virtual ~ChatManager() = default;
};

}
