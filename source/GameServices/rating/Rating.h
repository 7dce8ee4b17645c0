#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"
#include "GameServices/APIError.h"

namespace gs::rating {

enum class RatingVoteType : int32_t { LIKE, RANGE };

// A player's vote on a story. Throws an APIError for an empty id, or a score below 0.
class RatingVote {
public:
    virtual ~RatingVote() = default;
    virtual Dictionary GetParams() const;

    const std::string id;
    const RatingVoteType type;

protected:
    RatingVote(std::string id, RatingVoteType type);
};

struct LikeRatingVote final : RatingVote {
    explicit LikeRatingVote(std::string id) : RatingVote(std::move(id), RatingVoteType::LIKE) {}
};

struct RangeRatingVote final : RatingVote {
    RangeRatingVote(std::string id, double score);
    Dictionary GetParams() const override;

    const double score;
};

// Players' likes and scores for what the backend calls stories. A missing callback throws an APIError.
class Rating {
public:
    using FailureCallback = Delegate<void(const std::string &message)>;

    virtual ~Rating() = default;
    virtual void Vote(const RatingVote &vote, Action successCallback, FailureCallback failureCallback) = 0;
    virtual void GetVotes(const List &storyIds, Delegate<void(const List &stories)> successCallback,
                          FailureCallback failureCallback) = 0;
};

}
