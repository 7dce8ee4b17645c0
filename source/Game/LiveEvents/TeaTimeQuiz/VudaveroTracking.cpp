/*
 * Reports a quiz board to analytics as an id, a required and a current quantity, and the
 * percentage between the two. The base class casts the general event model to
 * VudaveroTaskQuestModel and answers with a fallback if it is something else. Otherwise it passes
 * the board to three hooks, which the two subclasses fill in for questions and for reward bars.
 * These classes add no fields, so each figure is read from the model when it is asked for.
 */
#include "Game/EventKit/Quests/BaseQuestTracking.h"
#include "Game/LiveEvents/TeaTimeQuiz/VudaveroQuestModels.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Numbers.h"

namespace Tarrowby {

using Norvex::IEventModel;

// The base class of the two trackers that report a quiz board to analytics: one counts the answered questions, the
// other the filled reward bars.
class VudaveroTrackingBase : public BaseQuestTracking {
public:
    static constexpr std::string_view eventID = "Vudavero";

    std::string GetEventId(IEventModel &) const override { return std::string(eventID); }
    std::string GetSubEventId(IEventModel &model) const override {
        const VudaveroTaskQuestModel *board = Board(model);
        // A wrong model yields a recognizable id instead of a failure.
        return board ? GetVudaveroSubEventID(*board) : "error_model_is_not_a_vudavero_task_model";
    }
    int32_t GetRequiredQuantity(IEventModel &model) const override {
        const VudaveroTaskQuestModel *board = Board(model);
        return board ? GetVudaveroRequiredQuantity(*board) : 0;
    }
    std::optional<int32_t> GetCurrentQuantity(IEventModel &model) const override {
        const VudaveroTaskQuestModel *board = Board(model);
        // An empty result means that there is no board, which differs from a board with a quantity
        // of 0.
        return board ? std::optional(GetVudaveroCurrentQuantity(*board)) : std::nullopt;
    }
    int32_t GetCompletionRate(IEventModel &model) const override {
        const int32_t required = GetRequiredQuantity(model);
        // A requirement below 1 gives 0, which also avoids a division by zero. The factor 100.0
        // keeps the division from cutting off fractions: 7 of 30 is 23.33 and gives 23, while 1 of
        // 8 is 12.5 and gives 12, as halves go to the even number. Nothing caps the result at 100.
        return required < 1 ? 0 : int32_t(RoundHalfEven(100.0 * GetCurrentQuantity(model).value_or(0) / required));
    }
    Details GetData(IEventModel &model) const override {
        const VudaveroTaskQuestModel *board = Board(model);
        return board ? Details{{"reward_points", ToText(board->RewardPoints())}} : Details();
    }

    static void Describe(TypeDescription<VudaveroTrackingBase> type) { type.Base<BaseQuestTracking>().Abstract(); }

protected:
    // The hooks run only after the cast has succeeded, so they need no check of their own.
    virtual std::string GetVudaveroSubEventID(const VudaveroTaskQuestModel &board) const = 0;
    virtual int32_t GetVudaveroCurrentQuantity(const VudaveroTaskQuestModel &board) const = 0;
    virtual int32_t GetVudaveroRequiredQuantity(const VudaveroTaskQuestModel &board) const = 0;

private:
    static const VudaveroTaskQuestModel *Board(IEventModel &model) {
        // The cast of a pointer gives null for another type of model, and the callers rely on
        // that.
        return dynamic_cast<const VudaveroTaskQuestModel *>(&model);
    }
};

class VudaveroQuestTracking final : public VudaveroTrackingBase {
public:
    static void Describe(TypeDescription<VudaveroQuestTracking> type) { type.Base<VudaveroTrackingBase>(); }

protected:
    std::string GetVudaveroSubEventID(const VudaveroTaskQuestModel &board) const override {
        // The board index counts from 0 and the id from 1: day 2 with index 0 gives
        // "vudavero_day2_board1".
        return Format("vudavero_day{0}_board{1}", board.DayNumber(), board.BoardIndex() + 1);
    }
    int32_t GetVudaveroCurrentQuantity(const VudaveroTaskQuestModel &board) const override {
        return board.TotalBoardProgress();
    }
    int32_t GetVudaveroRequiredQuantity(const VudaveroTaskQuestModel &board) const override {
        // Six categories with five questions each would require 30 answers.
        return board.NumCategories() * board.NumQuestionsPerCategory();
    }
};
DESCRIBED_TYPE(VudaveroQuestTracking, "Tarrowby.VudaveroQuestTracking")

class VudaveroRewardBarTracking final : public VudaveroTrackingBase {
public:
    static void Describe(TypeDescription<VudaveroRewardBarTracking> type) { type.Base<VudaveroTrackingBase>(); }

protected:
    std::string GetVudaveroSubEventID(const VudaveroTaskQuestModel &board) const override {
        // The id names no board, so all boards of a day report their bars under the same one.
        return Format("vudavero_reward_bar_day{0}", board.DayNumber());
    }
    int32_t GetVudaveroCurrentQuantity(const VudaveroTaskQuestModel &board) const override {
        // The last completed bar serves as the count: 2 with five bars gives a rate of 40.
        return board.LastRewardBarCompleted();
    }
    int32_t GetVudaveroRequiredQuantity(const VudaveroTaskQuestModel &board) const override {
        return board.NumRewardBars();
    }
};
DESCRIBED_TYPE(VudaveroRewardBarTracking, "Tarrowby.VudaveroRewardBarTracking")

}
