/*
 * Builds the parameters of story votes and sends votes and queries to the backend as async
 * operations. Wrong arguments throw before anything is sent, while errors in the answer go to the
 * failure callback. Both requests pass through Send, which sorts failures from successes and hands
 * on only the result part of the answer.
 */
#include "GameServices/rating/Rating.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/async/AsyncOpHelper.h"

namespace gs::rating {

RatingVote::RatingVote(std::string storyId, RatingVoteType type) : id(std::move(storyId)), type(type) {
    if (id.empty())
        throw APIError("story id is undefined");
}

Dictionary RatingVote::GetParams() const {
    return {{"sid", id}, {"type", type == RatingVoteType::LIKE ? "LIKE" : "RANGE"}};
}

// The base class is constructed first, so an empty id is reported before a negative score. A score
// of 0 is accepted.
RangeRatingVote::RangeRatingVote(std::string storyId, double score)
    : RatingVote(std::move(storyId), RatingVoteType::RANGE), score(score) {
    if (score < 0)
        throw APIError("score is undefined for RANGE vote type");
}

Dictionary RangeRatingVote::GetParams() const {
    // Extends the base parameters, so a range vote carries "sid", "type" and "score".
    const Dictionary params = RatingVote::GetParams();
    params.Set("score", score);
    return params;
}

class DefaultRating final : public Rating {
public:
    explicit DefaultRating(async::AsyncOpManager &manager) : manager(manager) {}

    void Vote(const RatingVote &vote, Action success, FailureCallback failure) override {
        // Checked before sending, so a caller with a missing callback gets the exception and no
        // vote goes out.
        RequireCallbacks(bool(success), failure);
        Send("rating.vote", vote.GetParams(), failure, [success](const Dictionary &) { success(); });
    }

    void GetVotes(const List &storyIds, Delegate<void(const List &)> success, FailureCallback failure) override {
        if (!storyIds || storyIds.IsEmpty())
            throw APIError(storyIds ? "storyIds is empty" : "storyIds is undefined");
        RequireCallbacks(bool(success), failure);
        Send("rating.getVotes", {{"sids", storyIds}}, failure, [success, failure](const Dictionary &result) {
            // An answer can succeed as a whole and still lack the list. It then counts as a
            // failure, so `success` is only called with a real list.
            if (const Value stories = ValueAt(result, "stories"); stories.IsList())
                success(stories.AsList());
            else
                failure("The answer has no stories");
        });
    }

    static void Describe(TypeDescription<DefaultRating> type) { type.Constructor<async::AsyncOpManager &>(); }

private:
    static void RequireCallbacks(bool hasSuccess, const FailureCallback &failure) {
        // If both callbacks are missing, the message names the success callback.
        if (!hasSuccess || !failure)
            throw APIError(hasSuccess ? "Missing failure callback" : "Missing success callback");
    }

    void Send(std::string_view name, const Dictionary &params, FailureCallback failure, async::Success success) {
        // The callbacks are captured by value, because the parameters of Send may be gone when the
        // answer arrives.
        manager.AsyncOp(name, params, [=](const Dictionary &response) {
            const OptionalText message = async::FailureIn(response);
            // A message from FailureIn comes first. The text about the status is used only if
            // there is no such message, so an answer counts as a success only if it has a status
            // and no failure.
            if (message || !response.Has("status"))
                failure(message.value_or("The answer has no status"));
            else
                success(DictionaryAt(response, "r"));
        });
    }

    async::AsyncOpManager &manager;
};
DESCRIBED_TYPE(DefaultRating, "gs.rating.DefaultRating")

}
