/*
 * Walks a player along a rail of four steps and checks what each ticket opens. The rail in the
 * box's data sets the numbers: the caps and the chest's price follow from where its items stand.
 * UseTicket opens a box and GetWinData then describes that box, so the two are called in turn.
 */
#include "Game/EventKit/Quests/QuestFixture.h"

#include "Game/LiveEvents/ChocolateBox/ChocolateBoxQuestModels.h"

#include <set>

namespace Tarrowby {
namespace {

using namespace Norvex;
using State = ChocolateBoxQuestModel::BoxState;

// A rail of four steps: the second and the third are pieces of a chest, the last one is the bonus.
struct ChocolateBoxTest : QuestsTest {
    ChocolateBoxTest() {
        Add<ChocolateBoxQuestModel>();
        Add<ChocolateBoxSubQuestModel>();
        StartQuests(
            R"({box: {className: "ChocolateBoxQuestModel", unlock: {eval: "1 == 1"}, subquests: ["chest2", "more"],
                vars: {expiresAt: {value: "ts + 86400000"}}, expiration: {eval: "ts >= expiresAt"},
                completion: {never: {eval: "0", target: 1}}, data: {ticketsCapAtLastChest: true, cb_tickets: 2,
                    chocolateBoxRail: {railItems: [{eventId: "", reward: "Coins", amount: 5},
                        {eventId: "chest2", color: "red"}, {eventId: "chest2", color: "red", reward: "Coins", amount: 7},
                        {eventId: "more", reward: "PrizePool", amount: 1}]}}},
            chest2: {className: "ChocolateBoxSubQuestModel", mainQuest: "box", unlock: {eval: "1 == 1"},
                vars: {ticketsToComplete: {value: "25"}},
                completion: {all: {eval: "0 + quests.box.data.ticketsUsed", target: 3}}},
            more: {className: "ChocolateBoxSubQuestModel", mainQuest: "box", unlock: {eval: "1 == 1"},
                completion: {never: {eval: "0", target: 1}}, data: {bonusSubquest: true}}})");
    }
    ChocolateBoxQuestModel &Box() { return Quest<ChocolateBoxQuestModel>("box"); }
};

TEST_F(ChocolateBoxTest, TicketsOpenTheBoardAlongTheRail) {
    // The cap ends at the last step before the bonus, the third, and the bonus is the fourth. The
    // chest costs 3 as well, by its last piece on the rail and not by the 25 in its variables.
    EXPECT_EQ(Box().TicketsCap(), 3);
    EXPECT_EQ(Box().TicketsToCompleteBonusQuest(), 4);
    EXPECT_EQ(Quest<ChocolateBoxSubQuestModel>("chest2").TicketsToComplete(), 3);
    EXPECT_EQ(Box().GetChocolateBoxState(), State::NoTickets);
    EXPECT_EQ(Box().UseTicket(), 0);
    WinNewLevel();
    EXPECT_EQ(Box().Tickets(), 3) << "two and one for the first attempt";
    // Three tickets are the cap, so another win would add nothing.
    EXPECT_FALSE(Box().CanMakeProgressOnLevelWin());

    std::set<int32_t> cells;
    for (int32_t box = 1; box <= 3; ++box) {
        EXPECT_EQ(Box().UseTicket(), box);
        const auto win = Box().GetWinData();
        ASSERT_TRUE(win);
        cells.insert(win->BoardCell);
        EXPECT_EQ(win->IsMacaroon, box > 1);
        EXPECT_EQ(win->ChestIndex, box > 1 ? 1 : 0);
        // The chest's pieces are boxes 2 and 3, so their cells are 0 and 1. For box 1, max keeps
        // the value from falling to -1.
        EXPECT_EQ(win->ChestCell, std::max(0, box - 2));
    }
    EXPECT_EQ(cells.size(), 3u);
    EXPECT_TRUE(Box().HasUnlockedSecondChest());
    EXPECT_EQ(Box().GetChocolateBoxState(), State::NewBox);
    Box().ResetBoard(true);
    // Neither number is negative, so a sum of 0 means that both are.
    EXPECT_EQ(Box().TicketsUsed() + Box().Tickets(), 0);
    EXPECT_EQ(Box().PurchasedBoxes(), 1);
}

}
}
