/*
 * Turns inbox calls into three backend operations, "_sm" to send, "_rm" to list and "_dm" to
 * delete, and reduces each answer to a success flag or a list of messages. Targets and ids are
 * checked before a request is made, so wrong ones throw to the caller and don't reach the
 * callback. The object stores no messages; it holds references to the two managers, which must
 * outlive it.
 */
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/async/AsyncOpHelper.h"
#include "GameServices/inbox/Inbox.h"
#include "GameServices/state/StateManager.h"

namespace gs::inbox {

class DefaultInbox final : public Inbox {
public:
    DefaultInbox(async::AsyncOpManager &client, state::StateManager &stateMgr) : client(client), stateMgr(stateMgr) {}

    void Send(const Value &target, const OptionalText &type, const OptionalText &subject, const Dictionary &parameters,
              Callback callback) override {
        client.AsyncOp("_sm",
                       {{"from", ToValue(stateMgr.SocialId())},
                        {"target", AsTexts(target)},
                        {"type", ToValue(type)},
                        {"subject", ToValue(subject)},
                        {"params", parameters ? parameters : Dictionary()}},
                       TellingSuccess(callback));
    }

    void List(ListCallback callback, bool clear, int32_t offset, int32_t max,
              const OptionalText &oldSocialId) override {
        if (!callback)
            throw APIError("Callback function for list must not be null");
        // The request carries a positive limit in every case: a max of 0 or -5 becomes INT32_MAX,
        // and 20 stays 20.
        const Dictionary params{{"clear", clear}, {"offset", offset}, {"max", max < 1 ? INT32_MAX : max}};
        client.AsyncOp("_rm", WithOldId(params, oldSocialId), [callback](const Dictionary &response) {
            if (HasFailed(response))
                return callback(nullptr);
            // An answer without a proper list counts as an empty inbox, because null tells the
            // callback that the request failed.
            const Value messages = ValueAt(DictionaryAt(response, "r"), "messages");
            callback(messages.IsList() ? messages.AsList() : Foundation::List());
        });
    }

    void Del(const Value &ids, Callback callback, const OptionalText &oldSocialId) override {
        client.AsyncOp("_dm", WithOldId({{"ids", AsTexts(ids)}}, oldSocialId), TellingSuccess(callback));
    }

    static void Describe(TypeDescription<DefaultInbox> type) {
        type.Constructor<async::AsyncOpManager &, state::StateManager &>();
    }

private:
    static Foundation::List AsTexts(const Value &value) {
        // A single text "a" becomes the list ["a"]. An empty list passes the checks below and is
        // sent as it is.
        if (value.IsText())
            return {value};
        if (!value.IsList())
            throw APIError("List must be either a string or an List of Strings");
        if (!std::ranges::all_of(value.AsList().Items(), &Value::IsText))
            throw APIError("All elements in passed list must be Strings");
        return value.AsList();
    }

    static Dictionary WithOldId(const Dictionary &params, const OptionalText &oldSocialId) {
        // This changes the caller's dictionary, even through the const reference. Both callers
        // pass one that they have just built for the request.
        if (oldSocialId)
            params.Set(INBOX_OLD_SOCIAL_ID_PARAM_NAME, *oldSocialId);
        return params;
    }

    // Whether the request got no valid answer, or was refused by the backend.
    static bool HasFailed(const Dictionary &response) {
        return response.Has("_error") || !ValueAt(DictionaryAt(response, "r"), "error").IsNull();
    }

    static AsyncOpCallback TellingSuccess(const Callback &callback) {
        // Without this check, the lambda below would call a null delegate when the answer arrives.
        if (!callback)
            return {};
        return [callback](const Dictionary &response) { callback(!HasFailed(response)); };
    }

    async::AsyncOpManager &client;
    state::StateManager &stateMgr;
};
DESCRIBED_TYPE(DefaultInbox, "gs.inbox.DefaultInbox")

}
