/*
 * Signs a person in through SignInSheet and keeps that person's progress and scores in
 * PhoneStorage, one file for each kind and account. Activate and ManuallyAuthenticate set who is
 * signed in; without anyone, loading answers with nothing and reporting with false. Best and Raise
 * do the reading and writing for achievements and leaderboards alike, and Later delivers the
 * answers through SlowAnswers. Events need no sign-in: they gather in GamePlatform::Current()
 * until an upload moves them from one list to the other.
 */
#include "StandIns/Phone/GamePlatform.h"

#include "StandIns/Phone/PhoneSheet.h"
#include "StandIns/Phone/PhoneStorage.h"
#include "StandIns/Phone/SignInSheet.h"
#include "StandIns/Phone/SlowAnswers.h"

#include "Engine/Social/GooglePlayGames.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Files.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Device/Folders.h"

namespace StandIns {

static constinit ProcessWide<GamePlatform> theGamePlatform;

GamePlatform &GamePlatform::Current() { return theGamePlatform.Get(); }

class GamePlatformPlugin final : public Norvex::IPlayGamesSdk, public Target {
public:
    // Takes up the remembered person without asking. Authenticate only reports who is signed in,
    // so this must run first for that person to count.
    void Activate() override {
        if (GamePlatform::Current().isPresent && !me)
            me = signIn.Remembered();
    }
    void Authenticate(Callback callback) override { Later(callback, me.has_value()); }
    void ManuallyAuthenticate(Callback callback) override {
        // The sheet appears only if the platform is present and nobody is signed in. Otherwise the
        // present state is the answer.
        if (me || !GamePlatform::Current().isPresent)
            return Authenticate(callback);
        signIn.Ask({this, [this, callback](const SignInSheet::Choice &person) {
                        // The choice may be empty. Then nobody is signed in, and the callback gets
                        // false.
                        me = person;
                        Authenticate(callback);
                    }});
    }
    void SetWebClientId(const std::string &) override {}
    void RequestServerSideAccess(bool, CodeCallback callback) override {
        Later(callback, me ? std::optional(signIn.TokenOf(*me)) : std::nullopt);
    }

    void ShowAchievementsUI() override {
        std::vector<std::string> lines;
        // Lists every achievement, with 0 % for those without a record.
        for (const auto &[id, title] : Titles())
            lines.push_back(Format("{0}: {1:0} %", title.AsText(), Best("achievements", id).value_or(0)));
        ShowList("Achievements", lines);
    }
    void LoadAchievements(Delegate<void(const PlatformAchievements &)> callback) override {
        std::vector<PlatformAchievement> all;
        for (const auto &[id, title] : Titles()) {
            const double percent = Best("achievements", id).value_or(0);
            all.push_back({.id = std::string(id), .percentCompleted = percent, .completed = percent >= 100});
        }
        // With nobody signed in, the answer is nullopt and not a list of achievements at 0 %.
        Later(callback, me ? PlatformAchievements(all) : std::nullopt);
    }
    void LoadAchievementDescriptions(Norvex::ICrossPlayPlatform::DescriptionsCallback callback) override {
        std::vector<Norvex::AchievementDescription> all;
        for (const auto &[id, title] : Titles())
            all.push_back({std::string(id), std::string(title.AsText())});
        Later(callback, me ? std::optional(all) : std::nullopt);
    }
    void ReportProgress(const std::string &id, double progress, Callback callback) override {
        // The id is checked first, so an unknown achievement is never stored. Progress above 100
        // is stored as 100.
        Later(callback, Titles().Has(id) && Raise("achievements", id, std::min(progress, 100.0)));
    }

    void ShowLeaderboardUI() override {
        std::vector<std::string> lines;
        // A leaderboard appears here once a score has been stored for it, as there is no list of
        // known ones. Best reads the score again to convert it to a number.
        for (const auto &[id, score] : Records("scores"))
            lines.push_back(Format("{0}: {1:0}", id, Best("scores", id).value_or(0)));
        ShowList("Your best scores", lines);
    }
    void LoadScores(const ScoreQuery &query, Delegate<void(const std::optional<ScoreData> &)> callback) override {
        // The data is valid even without a record; the player's score then keeps its default.
        ScoreData data{.valid = true};
        if (const std::optional<double> best = Best("scores", query.leaderboardId))
            data.playerScore = int64_t(*best);
        Later(callback, me ? std::optional(data) : std::nullopt);
    }
    void ReportScore(int64_t score, const std::string &leaderboardId, Callback callback) override {
        // Any id is accepted. The score is stored as a double, which holds whole numbers exactly
        // up to 2^53.
        Later(callback, Raise("scores", leaderboardId, double(score)));
    }

    void RecordEvent(const std::string &eventName, const Dictionary &properties) override {
        Keep(GamePlatform::Current().recordedEvents, eventName + " " + Json::Stringify(properties));
    }
    void RequestEventsUpload() override {
        // Empties the recorded events before moving them, oldest first, so a second upload doesn't
        // deliver them again.
        for (const std::string &event : std::exchange(GamePlatform::Current().recordedEvents, {}))
            Keep(GamePlatform::Current().uploadedEvents, event);
    }

    static void Describe(TypeDescription<GamePlatformPlugin> type) { type.Interface<IPlayGamesSdk>(); }

private:
    static constexpr SignInSheet signIn{"googlePlay", "Sign in to the game platform"};

    template <typename Receiver, typename Answer>
    static void Later(const Receiver &callback, const Answer &answer) {
        // Callback and answer are copied, because the caller's own are gone by the time the answer
        // is sent.
        SlowAnswers::SendLater("platform", [callback, answer] { callback(answer); });
    }
    static void Keep(std::vector<std::string> &events, const std::string &event) {
        // A full list loses its oldest event before it takes the new one, so it stays at 1000.
        if (events.size() == GamePlatform::MostEventsKept)
            events.erase(events.begin());
        events.push_back(event);
    }
    static void ShowList(const std::string &title, const std::vector<std::string> &lines) {
        PhoneSheet::Show({"GamePlatformSheet", title, Join("\n", lines), {"Close"}}, {});
    }
    static Dictionary Titles() {
        return Json::Parse(ReadFile(Folders::Content() / "phone" / "achievements.json")).AsDictionary();
    }

    // Needs somebody signed in; Records and Raise check this before they call it. The kind
    // "scores" and the account "7" give "scores-7".
    std::string FileOf(std::string_view kind) const { return Format("{0}-{1}", kind, me->account); }
    Dictionary Records(std::string_view kind) const { return me ? PhoneStorage::Read(FileOf(kind)) : Dictionary(); }
    std::optional<double> Best(std::string_view kind, std::string_view id) const {
        const Dictionary records = Records(kind);
        // A record that can't be converted to a number counts as none.
        return records.Has(id) ? TryConvert<double>(records[id]) : std::nullopt;
    }
    // Stores the value if it is higher than the old record. Returns false if nothing can be stored.
    bool Raise(std::string_view kind, std::string_view id, double value) {
        if (!me)
            return false;
        const Dictionary records = Records(kind);
        // A lower value leaves the record as it is and still returns true: 25 after 40 keeps 40.
        // Without a record the value is compared with itself, so even a negative first score is
        // stored.
        records.Set(id, std::max(value, Best(kind, id).value_or(value)));
        try {
            PhoneStorage::Write(FileOf(kind), records);
        } catch (const FileError &) {
            return false;
        }
        return true;
    }

    SignInSheet::Choice me;
};
DESCRIBED_TYPE(GamePlatformPlugin, Norvex::IPlayGamesSdk::ClassName)

}
