#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/async/AsyncOpManager.h"
#include "GameServices/gifting/Gifting.h"

namespace gs::gifting {

class DefaultGifting final : public Gifting {
public:
    explicit DefaultGifting(async::AsyncOpManager &client) : client(client) {}

    void Request(std::string_view groupId, std::string_view type, const Dictionary &parameters,
                 Callback callback) override {
        Send("gift.request", {{"gid", groupId}, {"type", type}, {"p", parameters ? parameters : Dictionary()}},
             callback);
    }
    void Fulfill(std::string_view groupId, std::string_view requestId, Callback callback) override {
        Send("gift.fulfill", {{"gid", groupId}, {"rid", requestId}}, callback);
    }
    void Accept(std::string_view groupId, std::string_view requestId, Callback callback) override {
        Send("gift.accept", {{"gid", groupId}, {"rid", requestId}}, callback);
    }
    void GetItems(std::string_view groupId, Callback callback) override {
        Send("gift.list", {{"gid", groupId}}, callback);
    }

    static void Describe(TypeDescription<DefaultGifting> type) { type.Constructor<async::AsyncOpManager &>(); }

private:
    void Send(std::string_view name, const Dictionary &params, const Callback &callback) {
        client.AsyncOp(name, params, [callback](const Dictionary &response) {
            if (!callback)
                return;
            const Dictionary result = DictionaryAt(response, "r");
            for (const Dictionary &level : {response, result})
                if (level && level.Has("_error"))
                    return callback(false, DictionaryAt(level, "_error"));
            callback(Lenient<bool>(result, "s").value_or(false), result);
        });
    }

    async::AsyncOpManager &client;
};
DESCRIBED_TYPE(DefaultGifting, "gs.gifting.DefaultGifting")

}
