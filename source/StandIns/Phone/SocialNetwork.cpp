/*
 * Plays the social network for the game. A login, either remembered or chosen in the sign-in
 * sheet, sets the person and the token together; LogOut clears both and the remembered choice.
 * Queries are answered for that person and packed into a FacebookResult, while posts and requests
 * only ask for a confirmation in a sheet. The answers then go back through SlowAnswers as
 * "network", except that of a login, which the sign-in sheet sends.
 */
#include "StandIns/Phone/GraphAnswers.h"
#include "StandIns/Phone/PhoneSheet.h"
#include "StandIns/Phone/ReferringPost.h"
#include "StandIns/Phone/SignInSheet.h"
#include "StandIns/Phone/SlowAnswers.h"

#include "CommonSdk/Data/Data.h"
#include "Engine/Social/FacebookSdk.h"
#include "Foundation/Describe.h"
#include "Foundation/Json.h"
#include "Foundation/ProcessState.h"

namespace StandIns {

using Norvex::FacebookResult;
using Norvex::HTTPMethod;

static constinit ProcessWide<ReferringPost> theReferringPost;

ReferringPost &ReferringPost::Current() { return theReferringPost.Get(); }

// A social network whose members are the people in content/backend/people.json. A login lasts until the logout, and
// permits all that is asked for; nothing that is posted or sent reaches anybody.
class SocialNetwork final : public Norvex::IFacebookSdk, public Target {
public:
    bool IsInitialized() const override { return isInitialized; }
    void Init(Action onComplete) override {
        // A remembered login is restored at once, before the delayed answer, so the token may be
        // there while IsInitialized is still false. Without a remembered person, nothing changes.
        LogIn(signIn.Remembered(), {"public_profile", "email", "user_friends"});
        SlowAnswers::Send("network", {this, [this, onComplete] {
                                          // Set before the callback, which may ask IsInitialized.
                                          isInitialized = true;
                                          onComplete();
                                      }});
    }
    // Nothing to do: this network records nothing about the player.
    void SetAutoLogAppEventsEnabled(bool) override {}
    void ActivateApp() override {}
    void SetDataProcessingOptions(const Names &) override {}

    std::optional<AccessToken> CurrentAccessToken() const override { return token; }
    void LogInWithReadPermissions(const Names &permissions, Callback callback) override {
        signIn.Ask({this, [this, permissions, callback](const SignInSheet::Choice &person) {
                        // After "Cancel" there is no person: LogIn then leaves an earlier login as
                        // it was, and the callback gets Cancelled.
                        LogIn(person, permissions);
                        callback({.Cancelled = !person});
                    }});
    }
    void LogInWithPublishPermissions(const Names &permissions, Callback callback) override {
        // Both kinds of permission end up in the same list of the token.
        LogInWithReadPermissions(permissions, callback);
    }
    void LogOut() override {
        me.reset();
        token.reset();
        // Otherwise the next Init would log the same person in again.
        signIn.Forget();
    }

    void API(const std::string &query, HTTPMethod method, Callback callback) override {
        // Worked out at the call, so a logout while the answer waits doesn't change it. A query
        // that itself logs out takes effect here too, before its callback.
        const FacebookResult result = ResultOf(AnswerTo(query, method));
        SlowAnswers::SendLater("network", [callback, result] { callback(result); });
    }
    void ShareLink(const Link &link, Callback callback) override { Confirm("Post", link.title, callback); }
    void FeedShare(const Norvex::IFacebookService::FeedPost &post, Callback callback) override {
        Confirm("Post", post.linkName, callback);
    }
    void AppRequest(const Request &request, Callback callback) override { Confirm("Send", request.message, callback); }
    void FetchDeferredAppLink(Delegate<void(const std::string &)> callback) override {
        // The link is read at the call; a later change of the post doesn't reach this answer.
        SlowAnswers::SendLater("network", [callback, link = ReferringPost::Current().link] { callback(link); });
    }

    static void Describe(TypeDescription<SocialNetwork> type) { type.Interface<IFacebookSdk>(); }

private:
    // The provider is a literal, so the view of it that Ask passes to its callback stays valid.
    static constexpr SignInSheet signIn{"facebook", "Sign in to the social network"};

    void LogIn(const SignInSheet::Choice &person, const Names &permissions) {
        if (!person)
            return;
        // Permissions add up for the same person: if "email" is granted and "email" and
        // "user_friends" are asked for, the token holds both, each once. Another person starts
        // with none. The token can be read here because it is set whenever "me" is.
        Names granted = me && me->account == person->account ? token->Permissions : Names();
        for (const std::string &permission : permissions)
            if (std::ranges::count(granted, permission) == 0)
                granted.push_back(permission);
        me = person;
        token = {signIn.TokenOf(*person), person->account, granted};
    }

    Value AnswerTo(const std::string &query, HTTPMethod method) {
        // Without a login every query gets this error, the one that withdraws the permissions
        // included. ResultOf reads its message from the same path.
        if (!me)
            return Dictionary{
                {"error", Dictionary{{"type", "OAuthException"},
                                     {"code", Norvex::IFacebookService::Constants::ErrorCodes::EXPIRED_TOKEN},
                                     {"message", "Nobody is logged in"}}}};
        // Withdrawing all permissions is handled here because it ends the login, which
        // AnswerGraphRequest can't reach through the person it is given.
        if (method != HTTPMethod::DELETE || query != "/me/permissions")
            return AnswerGraphRequest(*me, query, method);
        LogOut();
        return Dictionary{{"success", true}};
    }

    static FacebookResult ResultOf(const Value &answer) {
        // An answer that is no dictionary, such as a list, is passed on only as raw text.
        if (!answer.IsDictionary())
            return {.RawResult = Json::Stringify(answer)};
        // Without an error in the answer, the path falls back to an empty text.
        return {.Error = Kelvane::CommonSdk::Data::OptPath<std::string>(answer, "", "error", "message"),
                .ResultDictionary = answer.AsDictionary(),
                .RawResult = Json::Stringify(answer)};
    }

    static void Confirm(const std::string &deed, const std::string &text, const Callback &callback) {
        // The deed is choice 0 and gives a result with an empty dictionary. "Cancel" is choice 1,
        // which Escape takes as well, and gives only Cancelled.
        PhoneSheet::Show({"SocialNetworkSheet", "The social network", text, {deed, "Cancel"}},
                         [callback](size_t choice) {
                             SlowAnswers::Send("network", [callback, choice] {
                                 callback(choice == 0 ? ResultOf(Dictionary()) : FacebookResult{.Cancelled = true});
                             });
                         });
    }

    bool isInitialized = false;
    SignInSheet::Choice me;
    std::optional<AccessToken> token;
};
DESCRIBED_TYPE(SocialNetwork, Norvex::IFacebookSdk::ClassName)

class SocialNetworkAdSettings final : public Norvex::IAdSettingsPlugin {
public:
    void setDataProcessingOptions(const std::vector<std::string> &) override {}

    static void Describe(TypeDescription<SocialNetworkAdSettings> type) { type.Interface<IAdSettingsPlugin>(); }
};
DESCRIBED_TYPE(SocialNetworkAdSettings, Norvex::IAdSettingsPlugin::ClassName)

}
