#include "Game/Player/OtherDevice.h"

#include "Foundation/Json.h"
#include "GameServices/data/Data.h"

#include <gtest/gtest.h>

namespace Tarrowby {

using gs::data::Data, gs::data::JSON;

// Merges this device's state ("own") with another device's ("present"). Both began as the same state ("former").
TEST(OtherDevice, TwoStatesBecomeOne) {
    struct Case {
        std::string_view former, own, present, path, expected;
    };
    const Case cases[] = {
        // A change on only one device stays, at any depth, even if it removes something.
        {"{a:{b:1,c:1}}", "{a:{b:2,c:1}}", "{a:{b:1,c:0}}", "a", R"({"b":2,"c":0})"},
        {"{a:{b:1}}", "{a:{b:1}}", "{a:{}}", "a", "{}"},
        {"{a:{b:1}}", "{a:{}}", "{a:{b:1,c:1}}", "a", R"({"c":1})"},
        // If both devices have changed a value, the higher number or true wins. A list gets the entries of both, except
        // those that either device has removed. Of two texts, the other device's stays.
        {"{a:5}", "{a:6}", "{a:7}", "a", "7"},
        {"{a:5}", "{a:7}", "{a:4}", "a", "7"},
        {"{}", "{a:true,b:false}", "{a:false,b:true}", "a", "true"},
        {"{}", "{a:true,b:false}", "{a:false,b:true}", "b", "true"},
        {"{a:['1','2']}", "{a:['2','3','4']}", "{a:['1','2','4','5']}", "a", R"(["2","4","5","3"])"},
        {"{a:[{t:1}]}", "{a:[{t:2},{t:1}]}", "{a:[{t:3},{t:1}]}", "a", R"([{"t":2},{"t":3},{"t":1}])"},
        // A value that one device has removed stays if the other one has changed it, such as time that was bought.
        {"{timebox:{a:{endTime:5}}}", "{timebox:{a:{endTime:9}}}", "{timebox:{}}", "timebox.a.endTime", "9"},
        {"{timebox:{a:{endTime:5}}}", "{timebox:{}}", "{timebox:{a:{endTime:9}}}", "timebox.a.endTime", "9"},
        {"{a:'1'}", "{a:'2'}", "{a:'3'}", "a", R"("3")"},
        // An hour of unlimited use that was bought on one device, and ten minutes that were won on the other, add up. A
        // payment that both devices have counts once.
        {"{}", "{timebox:{a:{endTime:4000003600}}, paidOnce:{'purchase/1':{times:{a:3600}}}}",
         "{timebox:{a:{endTime:4000000600}}, paidOnce:{'prize/1':{times:{a:600}}}}", "timebox.a.endTime", "4000004200"},
        {"{}", "{timebox:{a:{endTime:4000003600}}, paidOnce:{'purchase/1':{times:{a:3600}}}}",
         "{timebox:{a:{endTime:4000003900}}, paidOnce:{'purchase/1':{times:{a:3600}}}}", "timebox.a.endTime",
         "4000003900"},
        // If an event has closed without a prize on the other device, this device's prize still counts.
        {"{}", "{timebox:{a:{endTime:4000003600}}, paidOnce:{'prize/1':{times:{a:3600}}}}",
         "{timebox:{a:{endTime:4000003900}}, paidOnce:{'prize/1':{wallet:{}}}}", "timebox.a.endTime", "4000007500"},
        {"{}", "{wallet:{Coins:{soft:120}}, paidOnce:{'prize/1':{wallet:{Coins:{soft:120}}}}}",
         "{wallet:{Coins:{soft:0}}, paidOnce:{'prize/1':{wallet:{}}}}", "wallet.Coins.soft", "120"},
        // Of two prizes for the same event the greater one stays, or the other device's if they can't be compared.
        {"{}", "{wallet:{Coins:{soft:120}}, paidOnce:{'prize/1':{wallet:{Coins:{soft:120}}}}}",
         "{wallet:{Coins:{soft:50}}, paidOnce:{'prize/1':{wallet:{Coins:{soft:50}}}}}", "wallet.Coins.soft", "120"},
        {"{}", "{wallet:{Coins:{soft:120}}, paidOnce:{'prize/1':{wallet:{Coins:{soft:120}}}}}",
         "{wallet:{Spoons:{soft:1}}, paidOnce:{'prize/1':{wallet:{Spoons:{soft:1}}}}}", "wallet",
         R"({"Coins":{"soft":0},"Spoons":{"soft":1}})"},
        // What each device has added to a currency or spent of it is added up, but never leaves less than 0. An
        // unreadable amount counts as unchanged.
        {"{wallet:{Coins:{hard:1800}}}", "{wallet:{Coins:{hard:'?'}}}", "{wallet:{Coins:{hard:1850}}}",
         "wallet.Coins.hard", "1850"},
        {"{wallet:{Coins:{hard:1800}}}", "{wallet:{Coins:{hard:1850}}}", "{wallet:{Coins:{hard:'?'}}}",
         "wallet.Coins.hard", "1850"},
        {"{wallet:{Coins:{hard:300}}}", "{wallet:{Coins:{hard:850}}}", "{wallet:{Coins:{hard:200}}}",
         "wallet.Coins.hard", "750"},
        {"{wallet:{Coins:{hard:100}}}", "{wallet:{Coins:{hard:20}}}", "{wallet:{Coins:{hard:30,soft:40}}}",
         "wallet.Coins", R"({"hard":0,"soft":0})"},
        {"{offerData:{teamGifts:{a:1}}}", "{offerData:{teamGifts:{a:2}}}", "{offerData:{teamGifts:{}}}",
         "offerData.teamGifts", R"({"a":1})"},
        {"{offerData:{teamGifts:{a:1}}}", "{offerData:{teamGifts:{}}}", "{offerData:{teamGifts:{a:1}}}",
         "offerData.teamGifts", "{}"},
        // Hearts that come back by themselves on both devices count once. The player has used one on each.
        {"{wallet:{Hearts:{soft:2, d:{ts:1800}}}}", "{wallet:{Hearts:{soft:3, d:{ts:5400}}}}",
         "{wallet:{Hearts:{soft:2, d:{ts:3600}}}}", "wallet.Hearts", R"({"d":{"ts":5400},"soft":2})"},
        // The player has used a heart on each device. The next one comes half an hour after the earlier use, so its
        // "ts" stays.
        {"{wallet:{Hearts:{soft:5, d:{ts:1}}}}", "{wallet:{Hearts:{soft:4, d:{ts:7200}}}}",
         "{wallet:{Hearts:{soft:4, d:{ts:6000}}}}", "wallet.Hearts", R"({"d":{"ts":6000},"soft":3})"},
        // Together the devices have used more hearts than there were, which leaves 0. Hearts that have come back after
        // "ts" are added later.
        {"{wallet:{Hearts:{soft:5, d:{ts:1800}}}}", "{wallet:{Hearts:{soft:2, d:{ts:9000}}}}",
         "{wallet:{Hearts:{soft:1, d:{ts:9000}}}}", "wallet.Hearts", R"({"d":{"ts":9000},"soft":0})"},
        {"{}", "{wallet:{Hearts:{soft:5, d:{ts:9000}}}}", "{wallet:{Hearts:{soft:5, d:{ts:9000}}}}",
         "wallet.Hearts.soft", "5"},
        // This device has only hearts that were bought ("hard"), the other one only those that come back by themselves
        // ("soft"). The player keeps all.
        {"{}", "{wallet:{Hearts:{hard:3}}}", "{wallet:{Hearts:{soft:5}}}", "wallet.Hearts", R"({"hard":3,"soft":5})"},
        // Both devices got the same payment, and this one has spent some of it.
        {"{wallet:{Coins:{hard:300}}}",
         "{wallet:{Coins:{hard:770}}, paidOnce:{'purchase/1':{wallet:{Coins:{hard:550}}}}}",
         "{wallet:{Coins:{hard:850}}, paidOnce:{'purchase/1':{wallet:{Coins:{hard:550}}}}}", "wallet.Coins.hard",
         "770"},
        // Both devices have paid 400 coins for the same prize, though the player had only 500. He pays once. This
        // device has spent 40 more.
        {"{wallet:{Coins:{hard:500}}}", "{wallet:{Coins:{hard:60}}, paidOnce:{'prize/1':{wallet:{Coins:{hard:-400}}}}}",
         "{wallet:{Coins:{hard:100}}, paidOnce:{'prize/1':{wallet:{Coins:{hard:-400}}}}}", "wallet.Coins.hard", "60"},
        // The player is told of a reward once, and not again if one device has told him.
        {"{}", "{unseenRewards:[{mark:'purchase/1',time:5}], paidOnce:{'purchase/1':{}}}",
         "{unseenRewards:[{mark:'purchase/1',time:7}], paidOnce:{'purchase/1':{}}}", "unseenRewards",
         R"([{"mark":"purchase/1","time":7}])"},
        {"{}", "{unseenRewards:[{mark:'purchase/1'}], paidOnce:{'purchase/1':{}}}",
         "{unseenRewards:[], paidOnce:{'purchase/1':{}}}", "unseenRewards", "[]"},
        {"{}", "{unseenRewards:[], paidOnce:{'purchase/1':{}}}",
         "{unseenRewards:[{mark:'purchase/1'}], paidOnce:{'purchase/1':{}}}", "unseenRewards", "[]"},
        // A gift that came to both devices, and was taken on either of them.
        {"{}", "{inbox:{}, paidOnce:{'present/62c66a7a5dd70c31':{wallet:{}}}}", "{inbox:{m:{}}}", "inbox", "{}"},
        {"{}", "{inbox:{m:{}}}", "{inbox:{}, paidOnce:{'present/62c66a7a5dd70c31':{wallet:{}}}}", "inbox", "{}"},
        // A gift that was sent twice. One device has taken the first copy.
        {"{}", "{inboxV3:{}, paidOnce:{'present/6dc657be23bc2e5e':{wallet:{}}}}",
         "{inboxV3:{m:{Sender:'ann', Data:{SendingId:'7'}}}}", "inboxV3", "{}"},
        // Levels keep the best of both devices, unless the account has started again.
        {"{unlockedLevel:3, stats:{stars:4}, levels:{'3':{}}}",
         "{unlockedLevel:5, stats:{stars:9}, levels:{'3':{stars:3,score:9}, '4':{stars:2,score:9}}}",
         "{unlockedLevel:4, stats:{stars:5}, levels:{'3':{stars:1,score:7}}}", "levels",
         R"({"3":{"score":9,"stars":3},"4":{"score":9,"stars":2}})"},
        {"{unlockedLevel:3, levelStars:'1-'}", "{unlockedLevel:3, levelStars:'12'}",
         "{unlockedLevel:4, levelStars:'3-1'}", "levelStars", R"("321")"},
        {"{unlockedLevel:3}", "{unlockedLevel:5, levels:{'4':{stars:2}}}", "{unlockedLevel:1}", "unlockedLevel", "1"},
        // Each device has earned a medal in another level.
        {"{stats:{goldMedalCount:{'0':1}}, levelMedals:'3'}",
         "{stats:{goldMedalCount:{'0':2}}, levelMedals:'3', levels:{'2':{goldMedalState:3},'3':{goldMedalState:2}}}",
         "{stats:{goldMedalCount:{'0':2}}, levelMedals:'3', levels:{'2':{goldMedalState:2},'3':{goldMedalState:3}}}",
         "stats.goldMedalCount", R"({"0":3})"},
        // Each device has won stars in another level.
        {"{stats:{stars:4}, levels:{'1':{stars:1},'2':{stars:3}}}",
         "{stats:{stars:6}, levels:{'1':{stars:3},'2':{stars:3}}}",
         "{stats:{stars:7}, levels:{'1':{stars:1},'2':{stars:3},'3':{stars:3}}}", "stats.stars", "9"},
        // The index still means the same timer box, though others have gone or come before it.
        {"{fomoBox:{ownedBoxes:[{instanceId:'1'},{instanceId:'2'}]}}", "{fomoBox:{ownedBoxes:[{instanceId:'2'}]}}",
         "{fomoBox:{ownedBoxes:[{instanceId:'1'},{instanceId:'2'}], currentBoxIndex:1}}", "fomoBox.currentBoxIndex",
         "0"},
        {"{fomoBox:{ownedBoxes:[{instanceId:'1'}], currentBoxIndex:-1}}",
         "{fomoBox:{ownedBoxes:[{instanceId:'1'}], currentBoxIndex:0, currentBoxStartedAt:9}}",
         "{fomoBox:{ownedBoxes:[{instanceId:'2'},{instanceId:'1'}], currentBoxIndex:-1}}", "fomoBox",
         R"({"currentBoxIndex":1,"currentBoxStartedAt":9,"ownedBoxes":[{"instanceId":"2"},{"instanceId":"1"}]})"},
        // Each device has started another timer box, and only one timer can run.
        {"{fomoBox:{ownedBoxes:[{instanceId:'1'},{instanceId:'2'}], currentBoxIndex:-1}}",
         "{fomoBox:{ownedBoxes:[{instanceId:'1'},{instanceId:'2'}], currentBoxIndex:1, currentBoxStartedAt:9}}",
         "{fomoBox:{ownedBoxes:[{instanceId:'1'},{instanceId:'2'}], currentBoxIndex:0, currentBoxStartedAt:7}}",
         "fomoBox.currentBoxStartedAt", "7"},
        {"{fomoBox:{ownedBoxes:[{instanceId:'1'}], ftueBoxIndex:0}}", "{fomoBox:{ownedBoxes:[], ftueBoxIndex:-1}}",
         "{fomoBox:{ownedBoxes:[{instanceId:'1'},{instanceId:'2'}], ftueBoxIndex:0}}", "fomoBox.ftueBoxIndex", "-1"},
        // The trophies that each device has won in a race are added up.
        {"{pvp:{a:{trophies:5}}}", "{pvp:{a:{trophies:10}}}", "{pvp:{a:{trophies:15}}}", "pvp.a.trophies", "20"},
        // A device that knows of no win can't end a race that was won on the other one.
        {"{pvp:{a:{trophies:5}}}", "{pvp:{a:{trophies:5,isTerminated:true}}}", "{pvp:{a:{trophies:10}}}", "pvp.a",
         R"({"trophies":10})"},
        {"{pvp:{a:{trophies:5}}}", "{pvp:{a:{trophies:10}}}", "{pvp:{a:{trophies:5,isTerminated:true}}}", "pvp.a",
         R"({"trophies":10})"},
        {"{pvp:{a:{trophies:5}}}", "{pvp:{a:{trophies:5,isTerminated:true}}}", "{pvp:{a:{trophies:5}}}",
         "pvp.a.isTerminated", "true"},
        // Only the points that this device has won in a league (w) are added to the other device's score (s). The
        // leagues' service tells both devices the rest.
        {"{leagues:{a:{s:10,w:5}}}", "{leagues:{a:{s:20,w:15}}}", "{leagues:{a:{s:15,w:10}}}", "leagues.a",
         R"({"s":25,"w":20})"},
        {"{leagues:{a:{s:10,w:5}}}", "{leagues:{a:{s:15,w:5}}}", "{leagues:{a:{s:15,w:10}}}", "leagues.a.s", "15"},
        {"{pvp:{}}", "{pvp:{a:{trophies:5,activateTime:9}}}", "{pvp:{}}", "pvp.a",
         R"({"activateTime":9,"trophies":5})"},
        // This week's jars replace last week's, except for the high score. If the player has joined on both devices,
        // the record with more full jars stays.
        {"{achievements:{jars:{joinedRun:1,currentState:2,jarsCompleted:5}}}",
         "{achievements:{jars:{joinedRun:1,currentState:0,jarsCompleted:9,jarsCompletedHighScore:9}}}",
         "{achievements:{jars:{joinedRun:8,currentState:2,jarsCompleted:2}}}", "achievements.jars",
         R"({"currentState":2,"jarsCompleted":2,"jarsCompletedHighScore":9,"joinedRun":8})"},
        {"{}", "{achievements:{jars:{joinedRun:1,optInTime:7,jarsCompleted:1}}}",
         "{achievements:{jars:{joinedRun:1,optInTime:5,jarsCompleted:4}}}", "achievements.jars.jarsCompleted", "4"},
        // The invited friends of both devices are added up, each only once, even if one device has claimed a tier.
        {"{}", "{achievements:{invites:{fulfilledInvites:1,invitedPlayerIds:['a']}}}",
         "{achievements:{invites:{fulfilledInvites:1,invitedPlayerIds:['b']}}}", "achievements.invites",
         R"({"fulfilledInvites":2,"invitedPlayerIds":["b","a"]})"},
        {"{}", "{achievements:{invites:{currentTier:2,fulfilledInvites:0,invitedPlayerIds:['a']}}}",
         "{achievements:{invites:{currentTier:1,fulfilledInvites:2,invitedPlayerIds:['a','b']}}}",
         "achievements.invites", R"({"currentTier":2,"fulfilledInvites":1,"invitedPlayerIds":["a","b"]})"},
        // The other device has spent its 3 fulfilledInvites on the last tier's reward, so only this device's new friend
        // is left. currentTier stays 3, as there is no higher tier.
        {"{achievements:{invites:{currentTier:3,fulfilledInvites:3,invitedPlayerIds:['a']}}}",
         "{achievements:{invites:{currentTier:3,fulfilledInvites:4,invitedPlayerIds:['a','b']}}}",
         "{achievements:{invites:{currentTier:3,fulfilledInvites:0,invitedPlayerIds:['a']}}}", "achievements.invites",
         R"({"currentTier":3,"fulfilledInvites":1,"invitedPlayerIds":["a","b"]})"},
        // The sessions of both devices are counted. Of the two current sessions, the one that began earlier becomes the
        // last visit.
        {"{sessions:{sessionCount:5,lastStartAt:1,currentStartAt:2}}",
         "{sessions:{sessionCount:6,lastStartAt:2,currentStartAt:9}}",
         "{sessions:{sessionCount:9,lastStartAt:6,currentStartAt:8}}", "sessions",
         R"({"currentStartAt":9,"lastStartAt":8,"sessionCount":10})"},
        // This device's session is the first one of a new day.
        {"{sessions:{sessionsPerDay:2,roundsToday:1,currentStartAt:2}}",
         "{sessions:{sessionsPerDay:1,roundsToday:0,currentStartAt:90000,lastStartAt:2}}",
         "{sessions:{sessionsPerDay:4,roundsToday:5,currentStartAt:9,lastStartAt:8}}", "sessions",
         R"({"currentStartAt":90000,"lastStartAt":9,"roundsToday":0,"sessionsPerDay":1})"},
        // A quest isn't mixed. It is taken from the device that alone has played it, otherwise from the one with the
        // higher round, run or progress, in this order. Rivals' scores and what was shown are no progress.
        {"{quests:{a:{data:{n:1}}}}", "{quests:{a:{data:{n:0}}}}", "{quests:{a:{data:{n:1}}}}", "quests.a.data.n", "0"},
        {"{quests:{a:{vars:{ts:1},data:{tickets:3}}}}", "{quests:{a:{vars:{ts:2},data:{tickets:0}}}}",
         "{quests:{a:{vars:{ts:3},data:{tickets:3}}}}", "quests.a.data.tickets", "0"},
        {"{quests:{a:{data:{streak:3}}}}", "{quests:{a:{data:{streak:0}}}}",
         "{quests:{a:{data:{streak:3,lastCompletionTracked:3,botState0:{score:9}}}}}", "quests.a.data",
         R"({"streak":0})"},
        {"{quests:{a:{data:{n:1,m:5}}}}", "{quests:{a:{data:{n:2,m:5,k:1}}}}", "{quests:{a:{data:{n:3,m:4}}}}",
         "quests.a.data", R"({"k":1,"m":5,"n":2})"},
        {"{}", "{quests:{a:{data:{score:1}}}}", "{quests:{a:{data:{popupShown:9,botState0:{score:9},k:1}}}}",
         "quests.a.data", R"({"score":1})"},
        {"{}", "{quests:{a:{vars:{totalHarvests:2}}}}", "{quests:{a:{vars:{totalHarvests:1},data:{index:9}}}}",
         "quests.a.vars.totalHarvests", "2"},
        {"{quests:{a:{run:1,data:{n:1}}}}", "{quests:{a:{run:1,data:{n:9}}}}", "{quests:{a:{run:2,data:{n:0}}}}",
         "quests.a.data.n", "0"},
        {"{}", "{quests:{a:{run:9,round:1}}}", "{quests:{a:{run:1,round:2}}}", "quests.a.run", "1"},
        // The progress starts again with each task of a quest.
        {"{}", "{quests:{a:{data:{task:1,won:0,streak:0}}}}", "{quests:{a:{data:{task:0,won:3,streak:2}}}}",
         "quests.a.data.task", "1"},
        // The quest gets the higher `runs` of the two devices, so its next run has a number that neither has used.
        {"{}", "{quests:{a:{run:2,runs:2,data:{n:1}}, b:{data:{n:9}}}}", "{quests:{a:{run:2,runs:3,data:{n:0}}}}",
         "quests.a", R"({"data":{"n":1},"run":2,"runs":3})"},
        // The other device has version 1.0 of the game, which doesn't count a quest's runs. So `run` isn't compared,
        // and no quest counts as paid.
        {"{quests:{a:{run:1,round:1,data:{n:1}}}}", "{quests:{a:{run:2,round:1,data:{n:0}}}}",
         "{sessions:{lastAppVersion:'1.0'}, quests:{a:{run:1,round:1,data:{n:3}}}}", "quests.a.data.n", "3"},
        {"{}", "{quests:{a:{run:1,round:1,data:{n:3}}}}",
         "{sessions:{lastAppVersion:'1.0'}, quests:{a:{vars:{startTime:2}}}}", "quests.a",
         R"({"vars":{"startTime":2}})"},
        {"{}", "{paidOnce:{'quest/1':{},'purchase/1':{}}}",
         "{sessions:{lastAppVersion:'1.0'}, paidOnce:{'quest/2':{}}}", "paidOnce", R"({"purchase/1":{}})"},
        // An older version of the game raises totalRoundsPlayed, but not roundsWithRuns. If they differ, the player has
        // used such a version, whatever lastAppVersion says.
        {"{}", "{paidOnce:{'quest/1':{}}}",
         "{sessions:{lastAppVersion:'1.1'}, stats:{totalRoundsPlayed:9,roundsWithRuns:8}}", "paidOnce", "{}"},
        {"{}", "{paidOnce:{'quest/1':{}}}",
         "{sessions:{lastAppVersion:'1.1'}, stats:{totalRoundsPlayed:9,roundsWithRuns:9}}", "paidOnce",
         R"({"quest/1":{}})"},
        // In the first case only, this device has played with an older version of the game, which doesn't count a
        // quest's runs. So `run` is ignored there, and the higher `n` wins.
        {"{stats:{totalRoundsPlayed:7}, quests:{a:{data:{n:1}}}}",
         "{stats:{totalRoundsPlayed:9}, quests:{a:{data:{n:3}}}}",
         "{stats:{totalRoundsPlayed:8,roundsWithRuns:8}, quests:{a:{run:1,data:{n:2}}}}", "quests.a.data.n", "3"},
        {"{stats:{totalRoundsPlayed:7}}", "{stats:{totalRoundsPlayed:7}, paidOnce:{'quest/1':{}}}",
         "{stats:{totalRoundsPlayed:8,roundsWithRuns:8}}", "paidOnce", R"({"quest/1":{}})"},
        // If one device is in a newer season, only its claimed tiers count. Within the same season, those of both
        // devices do.
        {"{quests:{a:{round:1}}, rewardTracksData:{a:{highestTierCollected:1}}}",
         "{quests:{a:{round:1}}, rewardTracksData:{a:{highestTierCollected:5}}}",
         "{quests:{a:{round:2}}, rewardTracksData:{a:{highestTierCollected:-1}}}",
         "rewardTracksData.a.highestTierCollected", "-1"},
        {"{}", "{quests:{a:{data:{claimedRewardData:{'0_1':true}}}}}",
         "{quests:{a:{data:{n:1,m:1,claimedRewardData:{'0_2':true}}}}}", "quests.a.data.claimedRewardData",
         R"({"0_1":true,"0_2":true})"},
        // If both devices have played a quest, one version is discarded. The player gets back what he paid in it,
        // whichever device it comes from.
        {"{wallet:{Coins:{hard:100}}}",
         "{wallet:{Coins:{hard:65}}, quests:{a:{data:{n:1}}}, "
         "paidOnce:{'trade/1':{event:'a',wallet:{Coins:{hard:-35}}}}}",
         "{wallet:{Coins:{hard:65}}, quests:{a:{data:{n:2}}}, "
         "paidOnce:{'trade/2':{event:'a',wallet:{Coins:{hard:-35}}}}}",
         "wallet.Coins.hard", "65"},
        {"{wallet:{Coins:{hard:100}}}", "{wallet:{Coins:{hard:100}}, quests:{a:{data:{n:3}}}}",
         "{wallet:{Coins:{hard:65}}, quests:{a:{data:{n:2}}}, "
         "paidOnce:{'trade/2':{event:'a',wallet:{Coins:{hard:-35}}}}}",
         "wallet.Coins.hard", "100"},
        {"{}", "{quests:{a:{data:{n:3}}}}", "{quests:{a:{data:{n:2}}}, paidOnce:{'trade/2':{event:'a'}}}", "paidOnce",
         "{}"},
        // Both devices have paid 60 for the same prize, and 30 in a quest of which only one version is kept. The player
        // pays each amount once, so his 100 coins are enough, though the devices have spent 180 together.
        {"{wallet:{Coins:{hard:100}}}",
         "{wallet:{Coins:{hard:10}}, quests:{a:{data:{n:1}}}, "
         "paidOnce:{'prize/1':{wallet:{Coins:{hard:-60}}}, 'trade/1':{event:'a',wallet:{Coins:{hard:-30}}}}}",
         "{wallet:{Coins:{hard:10}}, quests:{a:{data:{n:2}}}, "
         "paidOnce:{'prize/1':{wallet:{Coins:{hard:-60}}}, 'trade/2':{event:'a',wallet:{Coins:{hard:-30}}}}}",
         "wallet.Coins.hard", "10"},
        // What was paid in a quest isn't given back if the other device has already given it back, or if it was paid in
        // an earlier round, which is over.
        {"{wallet:{Coins:{hard:65}}, paidOnce:{'trade/1':{event:'a',wallet:{Coins:{hard:-35}}}}}",
         "{wallet:{Coins:{hard:65}}, quests:{a:{data:{n:1}}}, "
         "paidOnce:{'trade/1':{event:'a',wallet:{Coins:{hard:-35}}}}}",
         "{wallet:{Coins:{hard:100}}, quests:{a:{data:{n:2}}}}", "wallet.Coins.hard", "100"},
        {"{wallet:{Coins:{hard:100}}}", "{quests:{a:{round:9000}}, wallet:{Coins:{hard:100}}}",
         "{wallet:{Coins:{hard:65}}, quests:{a:{round:5000}}, "
         "paidOnce:{'trade/2':{at:6,event:'a',wallet:{Coins:{hard:-35}}}}}",
         "wallet.Coins.hard", "65"},
        {"{}", "{quests:{a:{runs:1},b:{}}}", "{quests:{b:{run:1}}}", "quests", R"({"a":{"runs":1},"b":{"run":1}})"},
        // If both devices have played the same season, one version is discarded. Its season pass then waits in
        // seasonsPaidAhead, unless both devices got it by the same purchase.
        {"{quests:{a:{data:{SeasonPassToken:0}}}}", "{quests:{a:{run:1,data:{SeasonPassToken:1}}}}",
         "{quests:{a:{run:2,data:{SeasonPassToken:0}}}}", "seasonsPaidAhead.a", "1"},
        {"{}", "{quests:{a:{round:2}}}", "{quests:{a:{round:1,data:{SeasonPassToken:1}}}}", "seasonsPaidAhead", "null"},
        {"{}", "{quests:{a:{run:1,data:{SeasonPassToken:1}}}, paidOnce:{'purchase/1':{wallet:{}}}}",
         "{quests:{a:{run:2,data:{SeasonPassToken:1}}}, paidOnce:{'purchase/1':{wallet:{}}}}", "seasonsPaidAhead",
         "null"},
        {"{}", "{seasonsPaidAhead:{a:1}, paidOnce:{'purchase/1':{wallet:{}}}}",
         "{seasonsPaidAhead:{a:1}, paidOnce:{'purchase/1':{wallet:{}}}}", "seasonsPaidAhead.a", "1"},
        // The other device has recorded one purchase more, and its season pass may come from that one. So the passes of
        // both devices count.
        {"{}", "{seasonsPaidAhead:{a:1}, paidOnce:{'purchase/1':{wallet:{}}}}",
         "{seasonsPaidAhead:{a:1}, paidOnce:{'purchase/1':{wallet:{}}, 'purchase/2':{wallet:{}}}}",
         "seasonsPaidAhead.a", "2"},
        // Seasons that two devices have paid ahead add up, even if an older purchase is no longer recorded.
        {"{paidOnce:{'purchase/0':{}}}", "{seasonsPaidAhead:{a:1}, paidOnce:{'purchase/1':{}, 'purchase/2':{}}}",
         "{seasonsPaidAhead:{a:1}, paidOnce:{'purchase/1':{}, 'purchase/3':{}}}", "seasonsPaidAhead.a", "2"},
        // If this device has lost the former state, it only hands over the purchases that the other device doesn't
        // know.
        {"null",
         "{wallet:{Coins:{hard:900}}, seasonsPaidAhead:{a:1}, paidOnce:{'purchase/1':{wallet:{Coins:{hard:550}}},"
         "'purchase/2':{wallet:{Coins:{hard:200}}}}}",
         "{wallet:{Coins:{hard:1000}}, seasonsPaidAhead:{a:1}, paidOnce:{'purchase/1':{}}}", "wallet.Coins.hard",
         "1200"},
        {"null", "{seasonsPaidAhead:{a:1}, paidOnce:{'purchase/1':{}}}", "{seasonsPaidAhead:{a:1}}", "seasonsPaidAhead",
         R"({"a":1})"},
    };
    for (const Case &each : cases) {
        const auto present = JSON::LaxParse<Dictionary>(each.present);
        const Value former = JSON::LaxParse<Value>(each.former);
        OtherDevice().LayOver(present, JSON::LaxParse<Dictionary>(each.own),
                              former.IsNull() ? nullptr : former.AsDictionary());
        const Value found = Data::OptPath<Value>(Value(present), Value(), std::string(each.path));
        EXPECT_EQ(Json::Stringify(Json::WithSortedKeys(found)),
                  Json::Stringify(Json::WithSortedKeys(Json::Parse(each.expected))))
            << each.own;
    }
}

}
