#include "Game/Player/OtherDevice.h"

#include "Foundation/Json.h"
#include "GameServices/data/Data.h"

#include <gtest/gtest.h>

namespace Tarrowby {

using gs::data::Data, gs::data::JSON;

// From the former state on, this device has made its own, and another one the present.
TEST(OtherDevice, WhatWasDoneHereIsLaidOverThePresentState) {
    struct Case {
        std::string_view former, own, present, path, expected;
    };
    const Case cases[] = {
        // Goods: the difference, and never less than nothing.
        {"{wallet:{Coins:{hard:300}}}", "{wallet:{Coins:{hard:850}}}", "{wallet:{Coins:{hard:200}}}",
         "wallet.Coins.hard", "750"},
        {"{wallet:{Coins:{hard:100}}}", "{wallet:{Coins:{hard:20}}}", "{wallet:{Coins:{hard:30,soft:40}}}",
         "wallet.Coins", R"({"hard":0,"soft":0,"legacy":0})"},
        // Both were paid the same purchase, and this device has spent some of it.
        {"{wallet:{Coins:{hard:300}}}",
         "{wallet:{Coins:{hard:770}}, paidOnce:{'purchase/1':{wallet:{Coins:{hard:550}}}}}",
         "{wallet:{Coins:{hard:850}}, paidOnce:{'purchase/1':{wallet:{Coins:{hard:550}}}}}", "wallet.Coins.hard",
         "770"},
        // The later end, but none that was over there.
        {"{timebox:{a:{endTime:5}}}", "{timebox:{a:{endTime:9}}}", "{timebox:{a:{endTime:7}}}", "timebox.a.endTime",
         "9"},
        {"{timebox:{a:{endTime:5}}}", "{timebox:{a:{endTime:5}}}", "{timebox:{a:{endTime:0}}}", "timebox.a.endTime",
         "0"},
        // The streak that he has paid for here goes on.
        {"{biscaneCalendar:{lastBiscaneCalendarReward:5,free_continue:false}}",
         "{biscaneCalendar:{lastBiscaneCalendarReward:5,free_continue:true}}",
         "{biscaneCalendar:{lastBiscaneCalendarReward:5,free_continue:false}}", "biscaneCalendar.free_continue",
         "true"},
        // Levels: the best of both, unless the account has begun anew.
        {"{unlockedLevel:3, stats:{stars:4}, levels:{'3':{}}}",
         "{unlockedLevel:5, stats:{stars:9}, levels:{'3':{stars:3,score:9}, '4':{stars:2,score:9}}}",
         "{unlockedLevel:4, stats:{stars:5}, levels:{'3':{stars:1,score:7}}}", "stats.stars", "9"},
        {"{unlockedLevel:3}", "{unlockedLevel:5, levels:{'4':{stars:2}}}", "{unlockedLevel:4}", "unlockedLevel", "5"},
        {"{unlockedLevel:3}", "{unlockedLevel:5, levels:{'4':{stars:2}}}", "{unlockedLevel:1}", "unlockedLevel", "1"},
        // Entries that were used up stay so, wherever that was.
        {"{inbox:{a:{isRead:false},b:{}}}", "{inbox:{b:{}}}", "{inbox:{a:{isRead:false},b:{},c:{}}}", "inbox",
         R"({"b":{},"c":{}})"},
        {"{inbox:{a:{isRead:false}}}", "{inbox:{a:{isRead:true}}}", "{inbox:{}}", "inbox", "{}"},
        // A present that came to both and was taken on one of them, whichever that was.
        {"{}", "{inbox:{}, paidOnce:{'present/62c66a7a5dd70c31':{wallet:{}}}}", "{inbox:{m:{}}}", "inbox", "{}"},
        {"{}", "{inbox:{m:{}}}", "{inbox:{}, paidOnce:{'present/62c66a7a5dd70c31':{wallet:{}}}}", "inbox", "{}"},
        // The gift that was bought last waits still, also where the one before has been sent; and the other way round.
        {"{offerData:{teamGifts:{a:1}}}", "{offerData:{teamGifts:{a:2}}}", "{offerData:{teamGifts:{}}}",
         "offerData.teamGifts", R"({"a":1})"},
        {"{offerData:{teamGifts:{a:1}}}", "{offerData:{teamGifts:{}}}", "{offerData:{teamGifts:{a:2}}}",
         "offerData.teamGifts", R"({"a":1})"},
        {"{offerData:{teamGifts:{a:1}}}", "{offerData:{teamGifts:{}}}", "{offerData:{teamGifts:{a:1}}}",
         "offerData.teamGifts", "{}"},
        {"{grantedPrizes:['a','b']}", "{grantedPrizes:['b','c','d']}", "{grantedPrizes:['a','b','d','e']}",
         "grantedPrizes", R"(["b","d","e","c"])"},
        {"{fomoBox:{ownedBoxes:[{instanceId:'1'},{instanceId:'2'}]}}", "{fomoBox:{ownedBoxes:[{instanceId:'2'}]}}",
         "{fomoBox:{ownedBoxes:[{instanceId:'1'},{instanceId:'2'}], currentBoxIndex:1}}", "fomoBox.currentBoxIndex",
         "0"},
        {"{fomoBox:{ownedBoxes:[{instanceId:'1'}], currentBoxIndex:-1}}",
         "{fomoBox:{ownedBoxes:[{instanceId:'1'}], currentBoxIndex:0, currentBoxStartedAt:9}}",
         "{fomoBox:{ownedBoxes:[{instanceId:'2'},{instanceId:'1'}], currentBoxIndex:-1}}", "fomoBox",
         R"({"currentBoxIndex":1,"currentBoxStartedAt":9,"ownedBoxes":[{"instanceId":"2"},{"instanceId":"1"}]})"},
        // Each has opened one, and written the other one down as a newer version of the game does.
        {"{fomoBox:{ownedBoxes:[{instanceId:'1'},{instanceId:'2'}]}}",
         "{fomoBox:{ownedBoxes:[{instanceId:'1',weight:0}]}}", "{fomoBox:{ownedBoxes:[{instanceId:'2',weight:0}]}}",
         "fomoBox.ownedBoxes", "[]"},
        // The one that the guide opens for nothing was opened here. Another one isn't free for that.
        {"{fomoBox:{ownedBoxes:[{instanceId:'1'}], ftueBoxIndex:0}}", "{fomoBox:{ownedBoxes:[], ftueBoxIndex:-1}}",
         "{fomoBox:{ownedBoxes:[{instanceId:'1'},{instanceId:'2'}], ftueBoxIndex:0}}", "fomoBox.ftueBoxIndex", "-1"},
        // Who has played here alone keeps the streak, and has lost the heart.
        {"{stats:{totalRoundsPlayed:4}, wallet:{Hearts:{soft:5}}, quests:{a:{n:1}}}",
         "{stats:{totalRoundsPlayed:5}, wallet:{Hearts:{soft:4}}, quests:{a:{n:0}}}",
         "{stats:{totalRoundsPlayed:4}, wallet:{Hearts:{soft:5}}, quests:{a:{n:1}}}", "wallet.Hearts.soft", "4"},
        {"{stats:{totalRoundsPlayed:4}, quests:{a:{n:1}}}", "{stats:{totalRoundsPlayed:5}, quests:{a:{n:0}}}",
         "{stats:{totalRoundsPlayed:4}, quests:{a:{n:1}}}", "quests.a.n", "0"},
        {"{stats:{totalRoundsPlayed:4}, quests:{a:{n:1}}}", "{stats:{totalRoundsPlayed:5}, quests:{a:{n:0}}}",
         "{stats:{totalRoundsPlayed:6}, quests:{a:{n:3}}}", "quests.a.n", "3"},
        // Also where the servers have heard of the round before it was won.
        {"{stats:{totalRoundsPlayed:5,currentWinStreak:0}, quests:{a:{n:0}}}",
         "{stats:{totalRoundsPlayed:5,currentWinStreak:3}, quests:{a:{n:2}}}",
         "{stats:{totalRoundsPlayed:5,currentWinStreak:0}, quests:{a:{n:0}}}", "quests.a.n", "2"},
        // He has won levels there, too, whose rounds have given way.
        {"{stats:{totalRoundsPlayed:4}, unlockedLevel:3}",
         "{stats:{totalRoundsPlayed:5}, unlockedLevel:4, levels:{'3':{stars:1}}}",
         "{stats:{totalRoundsPlayed:4}, unlockedLevel:5, levels:{'3':{stars:2}, '4':{stars:3}}}", "levels",
         R"({"3":{"stars":2},"4":{"stars":3}})"},
        // Each win in a race counts, also of one that has begun here, and where the rounds of another device gave way.
        {"{pvp:{a:{trophies:5}}}", "{pvp:{a:{trophies:10}}}", "{stats:{totalRoundsPlayed:6}, pvp:{a:{trophies:15}}}",
         "pvp.a.trophies", "20"},
        {"{pvp:{}}", "{pvp:{a:{trophies:5,activateTime:9}}}", "{stats:{totalRoundsPlayed:6}, pvp:{}}", "pvp.a",
         R"({"activateTime":9,"trophies":5})"},
        {"{pvp:{a:{trophies:5}}}", "{stats:{totalRoundsPlayed:5}, pvp:{a:{trophies:10}}}", "{pvp:{a:{trophies:8}}}",
         "pvp.a.trophies", "13"},
        {"{stats:{board:{Piece:{Lemon:5}}}}", "{stats:{board:{Piece:{Lemon:7}}}}",
         "{stats:{totalRoundsPlayed:6, board:{Piece:{Lemon:9}}}}", "stats.board.Piece.Lemon", "11"},
        // Of the score in a league, one point was won by the other device, and has come by the service.
        {"{leagues:{a:{s:5,w:5}}}", "{leagues:{a:{s:9,w:8}}}", "{leagues:{a:{s:6,w:6}}}", "leagues.a",
         R"({"s":9,"w":9})"},
        // Hearts that were bought here come to those that he has; those that he has lost here don't count.
        {"{wallet:{Hearts:{soft:0}}, traded:{Hearts:{soft:5}}}", "{wallet:{Hearts:{soft:3}}, traded:{Hearts:{soft:9}}}",
         "{stats:{totalRoundsPlayed:6}, wallet:{Hearts:{soft:1}}}", "wallet.Hearts.soft", "5"},
        // Tickets of a present, too, which only one of the devices has taken; and none that both have.
        {"{wallet:{PrizeShopTickets:{soft:5}}}",
         "{wallet:{PrizeShopTickets:{soft:14}}, paidOnce:{'present/1':{wallet:{PrizeShopTickets:{soft:9}}}}}",
         "{stats:{totalRoundsPlayed:6}, wallet:{PrizeShopTickets:{soft:7}}}", "wallet.PrizeShopTickets.soft", "16"},
        {"{wallet:{PrizeShopTickets:{soft:5}}}", "{stats:{totalRoundsPlayed:6}, wallet:{PrizeShopTickets:{soft:7}}}",
         "{wallet:{PrizeShopTickets:{soft:14}}, paidOnce:{'present/1':{wallet:{PrizeShopTickets:{soft:9}}}}}",
         "wallet.PrizeShopTickets.soft", "16"},
        {"{wallet:{PrizeShopTickets:{soft:5}}}",
         "{wallet:{PrizeShopTickets:{soft:14}}, paidOnce:{'present/1':{wallet:{PrizeShopTickets:{soft:9}}}}}",
         "{stats:{totalRoundsPlayed:6}, wallet:{PrizeShopTickets:{soft:16}},"
         " paidOnce:{'present/1':{wallet:{PrizeShopTickets:{soft:9}}}}}",
         "wallet.PrizeShopTickets.soft", "16"},
        // A guest who signs in brings what is left of those that he has paid for.
        {"{}", "{wallet:{PrizeShopTickets:{hard:9}}, paidOnce:{'purchase/1':{wallet:{PrizeShopTickets:{hard:50}}}}}",
         "{stats:{totalRoundsPlayed:6}, wallet:{PrizeShopTickets:{hard:7}}}", "wallet.PrizeShopTickets.hard", "16"},
        // Of a price that both have paid for the same thing he gets one back.
        {"{wallet:{Coins:{hard:900}}}",
         "{wallet:{Coins:{hard:500}}, paidOnce:{'prize/1':{wallet:{Coins:{hard:-400}}}}}",
         "{wallet:{Coins:{hard:450}}, paidOnce:{'prize/1':{wallet:{Coins:{hard:-400}}}}}", "wallet.Coins.hard", "450"},
        // Also where he couldn't have paid both.
        {"{wallet:{Coins:{hard:500}}}", "{wallet:{Coins:{hard:60}}, paidOnce:{'prize/1':{wallet:{Coins:{hard:-400}}}}}",
         "{wallet:{Coins:{hard:100}}, paidOnce:{'prize/1':{wallet:{Coins:{hard:-400}}}}}", "wallet.Coins.hard", "60"},
        // What both were paid for he is told once; never again if one of them has told him.
        {"{}", "{unseenRewards:[{mark:'purchase/1',time:{begins:7}}], paidOnce:{'purchase/1':{}}}",
         "{unseenRewards:[{mark:'purchase/1',time:{begins:5}}], paidOnce:{'purchase/1':{}}}", "unseenRewards",
         R"([{"mark":"purchase/1","time":{"begins":7}}])"},
        {"{}", "{unseenRewards:[{mark:'purchase/1'}], paidOnce:{'purchase/1':{}}}",
         "{unseenRewards:[], paidOnce:{'purchase/1':{}}}", "unseenRewards", "[]"},
        {"{}", "{unseenRewards:[], paidOnce:{'purchase/1':{}}}",
         "{unseenRewards:[{mark:'purchase/1'}], paidOnce:{'purchase/1':{}}}", "unseenRewards", "[]"},
        // The pass of a quest that gives way is kept, whichever side it is on.
        {"{quests:{pass:{data:{SeasonPassToken:0}}}}", "{quests:{pass:{data:{SeasonPassToken:1}}}}",
         "{quests:{pass:{data:{SeasonPassToken:0}}}}", "seasonsPaidAhead.pass", "1"},
        {"{stats:{totalRoundsPlayed:4}}", "{stats:{totalRoundsPlayed:5}, quests:{}}",
         "{stats:{totalRoundsPlayed:4}, quests:{pass:{data:{SeasonPassToken:1}}}}", "seasonsPaidAhead.pass", "1"},
        // But not one that both were given for the same purchase.
        {"{quests:{pass:{data:{SeasonPassToken:0}}}, seasonsPaidAhead:{pass:0}}",
         "{quests:{pass:{data:{SeasonPassToken:1}}}, seasonsPaidAhead:{pass:0}, paidOnce:{'purchase/1':{wallet:{}}}}",
         "{quests:{pass:{data:{SeasonPassToken:1}}}, seasonsPaidAhead:{pass:0}, paidOnce:{'purchase/1':{wallet:{}}}}",
         "seasonsPaidAhead.pass", "0"},
        // So the quest that stays doesn't pay once more.
        {"{}", "{paidOnce:{'quest/1':{at:1}}}", "{quests:{}}", "paidOnce", R"({"quest/1":{"at":1,"isSettled":true}})"},
    };
    for (const Case &each : cases) {
        const auto present = JSON::LaxParse<Dictionary>(each.present);
        OtherDevice().LayOver(present, JSON::LaxParse<Dictionary>(each.own), JSON::LaxParse<Dictionary>(each.former));
        const Value found = Data::OptPath<Value>(Value(present), Value(), std::string(each.path));
        EXPECT_EQ(Json::Stringify(Json::WithSortedKeys(found)),
                  Json::Stringify(Json::WithSortedKeys(Json::Parse(each.expected))))
            << each.own;
    }
}

}
