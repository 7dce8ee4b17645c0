#!/usr/bin/env bash
# What the program tells designers of mistakes in the content: a line for each, with its place.
set -u
program=$1
project=$PWD
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
cd "$folder"
export TMPDIR=$folder SDL_AUDIODRIVER=dummy SDL_VIDEODRIVER=offscreen
cp -rs "$project/content" content
# The real content has no mistakes. The next start only checks the content again because it has changed by then.
"$program" --content content --data player --frames 1 2>&1 | grep . && exit 1

# slip FILE OTHER CHANGE [PROBLEM...]: writes OTHER, a copy of FILE with a change by sed. The program must tell these
# problems of it.
slip() {
    mkdir -p "$(dirname "content/$2")"
    # It may be a link to the real file, which must stay as it is.
    rm -f "content/$2"
    sed "$3" "$project/content/$1" >"content/$2"
    cmp -s "content/$2" "$project/content/$1" && echo "$3 changes nothing in $1" >>said
    for problem in "${@:4}"; do
        echo "Error: ${2%.json}.json: $problem" >>expected
    done
}
# own FILE LINE...: writes what comes in to a file of the test's own. Only here the expected lines begin with the number
# of the line: in today's content these move with each letter and level that designers add.
own() {
    mkdir -p "$(dirname "content/$1")"
    cat >"content/$1"
    printf "Error: $1:%s\n" "${@:2}" >>expected
}
exampleIn() { sed -n '/^```'"${2:-json}"'$/,/^```$/{//!p}' "$project/content/$1/README.md"; }
# The same for a quest, a user event, and any other file.
quest() { slip backend/calendar/fiveWins.json "backend/calendar/quest$((++count)).json" "$@"; }
event() { slip "backend/calendar/$1.json" "backend/calendar/event$((++count)).json" "${@:2}"; }
change() { slip "$1" "$@"; }

count=0
quest 's/"target"/"targets"/' 'A requirement has no key "targets"; did you mean "target"?'
quest 's/eval": "stats.beatenLevels/eval": "stats.beatenLevel/' \
    'The player'\''s "stats" have no "beatenLevel"; did you mean "beatenLevels"?'
quest 's/ - start/ -/' '"stats.beatenLevels -" is no expression: Expression error: Stack underflow!'
quest 's/"FiveWins"/"FifeWins"/' 'There is no model "FifeWins" in any list of models; did you mean "FiveWins"?'
quest 's/SpoonBooster/SponBooster/' 'There is no reward "SponBooster"; did you mean "SpoonBooster"?'
quest 's/"data"/"date"/' 'A quest has no key "date"; did you mean "data"?'
quest 's/"length"/"lenght"/' 'There is no key "lenght"; did you mean "length"?'
quest 's/"repeat":/"repeat"/' 'Expected a colon behind the name'
quest 's/"task"/"tsak"/' 'No other entry is in the group "tsak"; did you mean "task"?'
quest 's/"task"/"game"/' 'For this place, events/five-wins/lists/leftBadges.json has to be called rightBadges.json'
quest 's/"amount": 1/"amount": -1/' "An amount has to be at least 1"
quest 's/SpoonBooster/Spoon/' 'There is no reward "Spoon"'
quest 's/"target": 5/"target": "five"/' 'A target has to be a number'
event shopFlyer 's/"maxAutoPopup"/"maxAutoPopups"/; s/_text"/_txt"/' \
    'Nothing is called "flyer_shop_txt"; did you mean "flyer_shop_text"?' \
    'There is no setting "maxAutoPopups"; did you mean "maxAutoPopup"?'
event collection 's/"piece": 100/"pieces": 100/' '"pieces" is none of the event'\''s scoring types'
event twoOffers 's/two_offers_1/two_offers_7/' \
    'The store'\''s "skus" don'\''t have "com.pelloq.tarrowby.two_offers_7", so nobody can buy it; did you mean "com.pelloq.tarrowby.two_offers_1"?'
event moonlight 's/"LargeChest": 1/"LargeChest": -1/' "An amount has to be at least 1"
# Numbers that make no sense.
quest 's/"level": 10/"level": 0/; s/"amount": 1/"amount": 0/' 'The first level is 1' "An amount has to be at least 1"
quest 's/"level": 10/"level": "ten"/' 'Property type mismatch. Expected=Int32 Found=String'
quest 's/"length": 7/"length": -7/' 'Its length is too short'
event moonlight 's/"LargeChest": 1/"LargeChest": 0/; s/"duration": /&-/' \
    "An amount has to be at least 1" "A duration can't be negative"
event picnicBasket 's/"after": /&-/; s/"quantity": 500/"quantity": 0/' \
    "A time can't be negative" "An amount has to be at least 1"
event sweetRace 's/"to": 1,/"to": 0,/' 'Nothing lies between "from" and "to"'
event collection 's/"Coins"/"Coin"/' 'There is no reward "Coin"; did you mean "Coins"?'
event moonlight 's/airships.airship_moon/airships.airship_mon/' \
    'Nothing is called "airship_mon"; did you mean "airship_moon"?'
event shopFlyer 's/"store"/"shop"/' 'No link is called "shop"'
# Values of a wrong kind, at any depth.
event stampCard 's/\["loseStreak.*\]/"levelWin"/' 'userEvent.scoring.types: expected a list, found a text'
event stampCard 's/"max_heart": 5/"max_heart": []/' 'hearts_settings.max_heart: expected a number, found a list'
event honeyRace 's/"groupSize": 10/"groupSize": "ten"/' 'competition.groupSize: expected a number, found a text'
quest 's/"isFeatured": 3/"isFeatured": "yes"/' 'isFeatured: expected a number, found a text'
event honeyWords '0,/anyWinGuessAmount/s//anyWinGuessAmuont/; 0,/"wordLength": 3/s//"wordLength": "long"/' \
    'There is no setting "anyWinGuessAmuont"; did you mean "anyWinGuessAmount"?' \
    'tasks[0].hintWords[0].wordLength: expected a number, found a text'
event moonlight 's/"start": .*/"start": "2027-01-01",/' \
    '"start" has to be a time in days after the first start, such as 7, or "1.12:00"'
# A quest with the name of another event's steps, and a file that lies too deep.
slip backend/calendar/chestnutTime.json backend/calendar/winterTime.json \
    's/"start": 38/"start": "40.12:00"/; s/"length": 3/"length": "12:00"/' \
    'The quest "chestnutTime1" belongs to chestnutTime' 'On day 40 it runs beside chestnutTime, which is "season", too'
change backend/calendar/lemonade.json 's/"level": 36/"level": 23/' \
    'On day 8 it runs beside biscuitClimb, which is new in level 23, too'
# The longer bingo runs into another event.
change backend/calendar/biscuitBingo.json 's/"length": 2/"length": 12/'
echo 'Error: backend/calendar/biscuitBingo.json: On day 31 it runs beside icingLetters, which is "game", too' >>expected
# A copy as the guide makes it lacks nothing but days of its own.
(cd content && bash -c "$(exampleIn events sh)")
echo 'Error: backend/calendar/cookieWeek.json: On day 0 it runs beside fiveWins, which is "task", too' >>expected
# The days on which an event can start, by its own length and repetition. Without any, another event makes room.
plan() {
    echo '{ "start": '$2', "length": '$3', "repeat": '${5:-28}', "groups": ["'$4'"], "quest": {} }' >content/backend/calendar/own$1.json
}
plan Kite 4 3 kites
plan LongKite 5 4 kites
plan Boat 0 27 boats
plan Raft 26 2 boats
# The designer has already changed one of the two.
plan Train 0 27 trains
plan Tram 27 2 trains 56
cat >>expected <<'END'
Error: backend/calendar/ownLongKite.json:1: On day 5 it runs beside ownKite, which is "kites", too; free days for its start: 0, 7-27
Error: backend/calendar/ownRaft.json:1: On day 26 it runs beside ownBoat, which is "boats", too; no other day is free, but this makes room: "start": 27, "repeat": 56 in ownRaft, and "repeat": 56 in ownBoat
Error: backend/calendar/ownTram.json:1: On day 28 it runs beside ownTrain, which is "trains", too; no other day is free, but this makes room: "repeat": 56 in ownTrain
END
# No problem: one event ends where the next begins.
change backend/calendar/conveyorSale.json 's/"length": 3/"length": "3.12:00"/'
change backend/calendar/shopFlyer.json 's/"start": 20/"start": "20.12:00"/; s/"length": 1/"length": "12:00"/'
change backend/calendar/tallCake.json 's/"level": 66/"level": 30/' 'Up to level 30 there is no place "season"'
change backend/calendar/berryHunt.json 's/"contest", //' \
    'Its badge needs a place on the map: one of the "groups" task, extra, contest, game, season'
change backend/calendar/sugarDrop.json '/"groups"/d' \
    'Its badge needs a place on the map: one of the "groups" task, extra, contest, game, season'
slip backend/calendar/fiveWins.json backend/calendar/later/fiveWins.json 's/"until": 20/"until": 21/' \
    'Nothing reads this file'
# A setting that only another event has, and one that the event can't do without.
event crownRace 's/"personalRewards"/"prizeInventory"/' 'There is no setting "prizeInventory"'
event twoOffers 's/"theme_key"/"theme_keys"/' 'The sale of two offers lacks its setting theme_key' \
    'There is no setting "theme_keys"; did you mean "theme_key"?'
# Settings within a dictionary, also where designers make up the keys.
event marzipanPiggy 's/"priceMultiplier": 100/"priceMultiplier": "15m"/' \
    'coinsPerDollarCalculation.priceMultiplier: expected a number, found a text'
event islandPass '0,/"tiers"/s//"tier"/' 'There is no setting "tier"; did you mean "tiers"?'
# Settings within settings. A comma separates thousands, so "2,5" would be read as 25.
event cup 's/"end_5": .*/"end_5": "GrandChest"/' 'rewardsDict.end_5: expected a dictionary, found a text'
event twoOffers '0,/"value_times": [0-9.]*/s//"value_times": "2,5"/' \
    'offer_left.value_times: expected a number, found a text'
event ladderSale '0,/ladder_step_[0-9]*/s//ladder_step_7/' \
    'No item for sale is called "ladder_step_7"; did you mean "ladder_step_60"?'
# Wrong amounts within these would make the game leave out the whole event.
change backend/calendar/candiedOrchard.json \
    '0,/"coins": { \(.*\) },/s//\1,/; s/"key": "Coins", "quantity": 100/"key": "Coins", "quantity": "15m"/' \
    'tasks[0].rewards: expected several rewards, found one' \
    'tasks[2].rewards.coins.quantity: expected a number, found a text'
change backend/calendar/chocolateBox.json '0,/"amount": 5/s//"amount": "15m"/' \
    'chocolateBoxRail.railItems[0].amount: expected a number, found a text'
change backend/calendar/ladderSale.json '0,/"rewards": \[\(.*\)\]/s//"rewards": \1/' \
    'laddersConfig.first.ladderTiers[0].rewards: expected a list, found a dictionary'
quest 's/"amount": 1/"amount": "15m"/' 'quest.rewards.prize.amount: expected a number, found a text'
# Keys that an event can't do without, and a requirement that nobody can meet.
event moonlight '/"scoring"/d' '"levelWin" is none of the event'\''s scoring types' \
    '"levelWin" is none of the event'\''s scoring types'
event moonlight '0,/atScores/s//atScore/' 'A reward has no key "atScore"; did you mean "atScores"?'
event rainbowCakeBoard 's/"groupSize"/"groupsize"/' '"pvp" has no key "groupsize"; did you mean "groupSize"?'
event stampCard 's/"levelLose"\]/"levelWins"]/' 'Nothing counts "levelWins"; did you mean "levelWin"?'
event bakersBoard 's/"eventCategory"/"category"/' 'A user event has no key "category"'
event honeyRace 's/"LargeChest", "amount"/"LargeChest", "quantity"/' 'A reward has no key "quantity"'
event shopFlyer '/"className"/d' 'A user event needs a "className" in its "data", or it never appears'
event shopFlyer 's/ModularFlyerGemModel/FiveWins/' \
    '"FiveWins" is no model of user events, so this event never appears'
quest 's/eval": "stats.beatenLevels - start/eval": "stats.level/' \
    'The player'\''s "stats" have no "level"'
quest '/"quest"/a"xPromoGameId": "other", "unlock": { "eval": "stats.level", "target": 5 },'
# Other files than those of the calendar. Some of these misspelt keys exist in other roots.
change out-of-moves/roots/coinFlip.json 's/"minLevel"/"minimumLevel"/; 0,/"headsMoves"/s//"headMoves"/' \
    'Nothing reads "minimumLevel"' 'Nothing reads "headMoves"; did you mean "headsMoves"?'
change configuration/roots/game.json 's/maxEpisodes/maxEpisode/' \
    'Nothing reads "maxEpisode"; did you mean "maxEpisodes"?'
change store/screen/roots/storeLayout.json 's/"itemID": "row_breaker"/"itemID": "row_braker"/' \
    'No item for sale is called "row_braker"; did you mean "row_breaker"?'
change offers/roots/offers.json 's/"TEAMS"/"TEAM"/; s/"preLevelOfferPopup"/"preLevelOfferPopups"/; s/team_1"/team_7"/' \
    'There is no kind of offers "TEAM"; did you mean "TEAMS"?' \
    'There is no place for offers "preLevelOfferPopups"; did you mean "preLevelOfferPopup"?' \
    'The store'\''s "skus" don'\''t have "com.pelloq.tarrowby.team_7", so nobody can buy it; did you mean "com.pelloq.tarrowby.team_1"?'
change backend/inbox/welcome.json 's/"Coins"/"Coin"/; s/50/"many"/' \
    'No message has the type "Coin"; did you mean "Coins"?' 'data.quantity: expected a number, found a text'
slip backend/inbox/welcome.json backend/inbox/nothing.json 's/50/0/' "An amount has to be at least 1"
slip backend/inbox/welcome.json backend/inbox/bundle.json \
    's/"data": .*/"data": { "subType": "bundle", "data": [{ "key": "Coins", "quantity": 50 }] } }/' \
    'data.data[0]: It needs "name"'
slip backend/inbox/welcome.json backend/player-inbox/reward.json 's/"type": "adminGift"/"dataType": "team_rewards", "ttl": 9/' \
    'No message has the type "team_rewards"; did you mean "team_reward"?' 'There is no key "subject"'
slip backend/inbox/welcome.json backend/player-inbox/gift.json \
    's/.*/{ "dataType": "team_reward", "ttl": 60, "data": { "RewardKey": "Coin", "Quantity": 50 } }/' \
    'There is no reward "Coin"; did you mean "Coins"?'
change backend/campaigns/gift.json \
    's/map_entry/map_enter/; s/"gift", "data"/"gifts", "data"/; s/"Coins"/"Coin"/; s/"popup": "gift"/"popup": "gifts"/' \
    'No campaign comes at "map_enter"; did you mean "map_entry"?' \
    'There is no kind of campaign "gifts"; did you mean "gift"?' \
    'There is no reward "Coin"; did you mean "Coins"?' \
    'There is no popup "gifts"; did you mean "gift"?'
# The live configuration, which goes out to all players.
slip configuration/roots/game.json backend/config/game.json 's/: [0-9]*/: "many"/' \
    'maxEpisodes: expected a number, found a text'
slip economy/roots/smallFeature.json backend/config/smallFeature.json 's/"maxRegen": 5/"maxRegen": 6/' \
    'heartConfig.maxRegen is 6, but there can only be 5 hearts'
change backend/administration/actions.json \
    's/"game.maxEpisodes", 3//; s/miniGame.enabled/miniGame.enabeld/; s/"store.hardOffer"/"shop.hardOffer"/; s/"game.maxEpisodes", 6/"game.maxEpisodes", "six"/; s/level-30"/level-3"/; 0,/prefabSale/s//preSale/' \
    'Its "deltas" must be a list such as [["game.maxEpisodes", 9]]' \
    'game.maxEpisodes: expected a number, found a text' \
    'miniGame.enabeld: it changes nothing. Nothing reads "enabeld"; did you mean "enabled"?' \
    'shop: it changes nothing. No part of the configuration is called "shop"' \
    'There is no subpopulation "beyond-level-3"; did you mean "beyond-level-30"?' \
    'type: expected one of configChange, pvp, leaderboard, gemEvent, prefabSale, sale, storefront, webLink, xpromo, gift, mapBadge, crmCustomAction, quest'
change backend/administration/modifications.json '0,/"QA"/s//"Release"/; s/"three-islands"/"three-island"/; s/"newcomers"\]/"newcomer"]/' \
    'state: expected one of Setup, QA, QAApproved, PendingRelease, Released, PendingHotfix, PendingRemove, Removed, PendingRerelease' \
    'There is no action "three-island"; did you mean "three-islands"?' \
    'There is no cohort "newcomer"; did you mean "newcomers"?'
change backend/administration/triggers.json 's/"spring-basket"/"spring-baskets"/' \
    'There is no action "spring-baskets"; did you mean "spring-basket"?'
change backend/config/levelDeltas.json 's/"moveAdjustment": 1/"moveAdjustment": "one"/' 'Not a valid value: "one"'
slip configuration/roots/game.json backend/config/userEvents.json 's/.*/{ "shopFlier": { "maxAutoPopup": 2 } }/' \
    'The calendar has no user event "shopFlier"'
change economy/roots/dailySpinnerV2.json 's/"weight": [0-9]*/"weight": 0/' \
    'No payout in rewardPayoutTable has a weight, so the wheel is empty. "enabled" takes it away'
change backend/campaigns/news.json 's/"triggers"/"trigger"/; s/unlockedLevelId/unlockedLevlId/' \
    'There is no key "trigger"; did you mean "triggers"?' \
    'The game doesn'\''t tell "unlockedLevlId" of its players; did you mean "unlockedLevelId"?'
change backend/campaigns/warm-bread.json 's/"limit"/"limits"/; s/"popup"/"popups"/; s/"bundle"/"bundles"/' \
    'There is no key "limits"; did you mean "limit"?' \
    'action.data: It needs "bundle"' \
    'There is no key "popups"; did you mean "popup"?'
slip configuration/roots/game.json backend/config/gmae.json 's/^/ /' \
    'No part of the configuration is called "gmae"; did you mean "game"?'
episodes=$(sed 's/.*"maxEpisodes": \([0-9]*\).*/\1/' "$project/content/configuration/roots/game.json")
change map/world/IslandDictionary.json "s/episode_name_$episodes/episode_name_7/"
slip configuration/roots/game.json events/six-wins/roots/game.json 's/^/ /' \
    "map/world/IslandDictionary.json lacks the island of episode $episodes"
change economy/storeitem/ExtremePack1.json 's/"storekitSku": ".*_1"/"storekitSku": "com.pelloq.tarrowby.extreme_7"/' \
    'The store'\''s "skus" don'\''t have "com.pelloq.tarrowby.extreme_7", so nobody can buy it; did you mean "com.pelloq.tarrowby.extreme_1"?'
change economy/storeitem/Hearts1.json 's/"cost": /&-/' "A price can't be negative"
change economy/storeitem/Hearts2.json 's/"Hearts"/"Haerts"/' 'There is no reward "Haerts"; did you mean "Hearts"?'
change events/five-wins/Main.json 's/five_wins_text/five_wins_txt/' \
    'There is no text "five_wins_txt"; did you mean "five_wins_text"?'
# A text gets another name, and the popup that shows it keeps the old one.
change hud/texts/en_us.json 's/"no_matches"/"stirring"/'
echo 'Error: hud/NoMatches.json: There is no text "no_matches"; elsewhere "text" names texts' >>expected
change events/crown-race/CrownRace.json 's/ImageKey": "crown_race"/ImageKey": "crown_rcae"/' \
    'There is no picture "crown_rcae"; did you mean "crown_race"?'
change events/five-wins/FiveWins.json 's/30001/30010/' 'No popup has the id 30010'
change events/five-wins/lists/leftBadges.json 's/fiveWins/fifeWins/' 'No badge is called "fifeWins"; did you mean "fiveWins"?'
change events/stamp-card/StampCard.json 's/EVENT_STAMP_CARD/EVENT_STAMPCARD/' \
    'There is no template "WELCOME_EVENT_STAMPCARD"; did you mean "WELCOME_EVENT_STAMP_CARD"?'
# Only the misspelt file is told, and not that the event in the calendar has no model now.
change events/waffle-draw/lists/gemModels.json 's/WaffleDraw"/WafleDraw"/' \
    'There is no file "events/waffle-draw/WafleDraw"; did you mean "events/waffle-draw/WaffleDraw"?'
change economy/storeitem/HeartRefill.json 's/"Coins"/"Coinz"/' 'There is no reward "Coinz"; did you mean "Coins"?'
change levels/002.json 's/"movesLeft"/"movesleft"/' \
    'modelPrototype.movesleft: Tarrowby.LevelModel has no such field; did you mean "movesLeft"?'
change levels/004.json 's/"movesLeft": /&-/' 'modelPrototype.movesLeft: The level needs moves'
change levels/012.json 's/"Hedgehog",/"Hedgehogs",/; s@piece/goals/Lemon@cookie/goals/Cookie@' \
    'modelPrototype.petsOverride[1]: The level'\''s suggestedPets have no "Hedgehogs"' \
    '#board.blockGoalSet.goals[1].blockDetector: Another goal asks for the same'
change levels/043.json 's/"Decorating"/"Decorting"/' \
    'There is no game mode "Decorting"; did you mean "Decorating"?'
# Files that the game would only open when a player comes there.
change levels/003.json 's/\("movesLeft": .*\),/\1/' 'Expected a comma or the end of the object'
change cards/LoseLevel.json 's/"tryAgainSound"/"tryAgianSound"/; 0,/"children"/s//"childern"/' \
    'object.components.LoseLevelPopup.tryAgianSound: Tarrowby.LoseLevelPopup has no such field; did you mean "tryAgainSound"?' \
    'object.content.children[0].childern: Hostside.RectTransform has no such field; did you mean "children"?'
# Many files build on these, and only the mistake itself is told.
change events/shared/popups/Start.json 's/"template"/"tmeplate"/' \
    'object.tmeplate: Hostside.Transform has no such field; did you mean "template"?'
change ui/kit/badges/Ribbon.json '0,/"Image"/s//"Imge"/' \
    'object.components.Imge: There is no class "Imge"; did you mean "Image"?'
change ui/kit/badges/Sale.json 's/Caption:words/Caption:wrods/' \
    'object.parameters.words.wrods: Hostside.RectTransform has no such field; did you mean "words"?'
change ui/kit/clips/Appear.json '0,/"scale"/s//"scael"/' 'Nothing can animate "scael"; did you mean "scale"?'
change configuration/roots/winsPerDayTracker.json 's/"enabled": [a-z]*/"enabled": "maybe"/' \
    'Not a valid value: "maybe"'
change events/big-order/Main.json 's/icons.trophy/&s/' \
    'There is no file "pictures/icons/trophys"; did you mean "pictures/icons/trophy"?'
slip events/five-wins/lists/popups.json events/six-wins/lists/popups.json 's/five-wins/big-order/' \
    'The id 30001 stands in events/five-wins/lists/popups.json already'
# An event's folder is copied, and its link and picture keep their names.
slip events/waffle-draw/lists/deepLinks.json events/waffle-raffle/lists/deepLinks.json 's/: 14/: 140/' \
    'The deepLinkKey waffleDraw stands in events/waffle-draw/lists/deepLinks.json already'
slip events/waffle-draw/lists/sprites.json events/waffle-raffle/lists/sprites.json 's/badge/waffle/' \
    'The key waffle_draw stands in events/waffle-draw/lists/sprites.json already'
change levels/001.json 's/"vvvvvvv"/"v.vvvvv"/' '#board.boardModel.tileRows: Columns without a spawner run dry: 1'
change board/Legend.json 's/"R": { "block.*/&&/' '"R" stands here twice, and only the last one counts'
change pexlar/keys/Keys.json 's/"Crate", "keyInfo": { "keyCodeStart": "C"/"Crate", "keyInfo": { "keyCodeStart": "B"/' '"Crate" has the key of "Belt"'
slip events/five-wins/lists/popups.json events/five-wins/lists/popup.json 's/30001/30099/' \
    'No list gathers "lists/popup"; did you mean "lists/popups"?'
slip events/five-wins/texts/en_us.json events/six-wins/texts/en_us.json 's/_text"/_other"/' \
    'The text "five_wins_title" stands in events/five-wins/texts/en_us.json already' \
    'The text "five_wins_on_win" stands in events/five-wins/texts/en_us.json already'
# The names of classes, methods, models and sorting layers.
change events/waffle-draw/lists/mapIdlePopups.json '0,/KenoGemModel/s//KenoGmeModel/' \
    '#WaffleDraw.data.eventTypeName: There is no class "Tarrowby.KenoGmeModel"; did you mean "Tarrowby.KenoGemModel"?'
change daily-spinner/lists/mapIdlePopups.json 's/DailySpinnerFTUEPopupConfig/DailySpinerFTUEPopupConfig/' \
    '#OlderWheelIntroduction.data.popupConfig: There is no class "Tarrowby.DailySpinerFTUEPopupConfig"; did you mean "Tarrowby.DailySpinnerFTUEPopupConfig"?'
change cards/HowToPlay.json 's/UpdatePopupInfo/UpdatePopupInof/' \
    'There is no method "UpdatePopupInof"; did you mean "UpdatePopupInfo"?'
change ui/OfflineStrip.json 's/Popup_Main/Popup_Mian/' \
    'object.components.Canvas.sortingLayer: There is no sorting layer "Popup_Mian"; did you mean "Popup_Main"?'
change flow/Game.json '0,/DispatchWinEvent/s//DispatchWniEvent/' \
    'There is no method "DispatchWniEvent"; did you mean "DispatchWinEvent"?'
change events/five-wins/ProgressBadge.json 's/"FiveWins"/"FifeWins"/' \
    'object.components.BaseQuestProgressBadge.EventType: There is no model "FifeWins"; did you mean "FiveWins"?'
change events/daily-specials/roots/rewardTracks.json '0,/SeasonalRewardsTrack/s//SeasonalRewardTrack/' \
    'There is no class "Tarrowby.SeasonalRewardTrackProgression"; did you mean "Tarrowby.SeasonalRewardsTrackProgression"?'
change pexlar/tools/cloner/lists/assetTypes.json 's/ResourceCloner/ResourceColner/' \
    'There is no class "PexlarTavroResourceColnerSettings"; did you mean "PexlarTavroResourceClonerSettings"?'
# A template that names itself, a language that this machine doesn't speak, and a list that nobody fills.
change lives/HeartsFull.json 's#"ui/kit/frames/Card"#"lives/HeartsFull"#' \
    'object.template: There is no SceneObject "lives/HeartsFull"'
change events/flyer/texts/en_gb.json '0,/",$/s//"/' 'Expected a comma or the end of the object'
change deep-links/lists/installers.json 's@lists/deepLinks@lists/deepLniks@' \
    'No file is a part of "lists/deepLniks"; did you mean "lists/deepLinks"?'
# Files of the test's own, whose problems are told with their lines.
own own/roots/game.json '3: Nothing reads "maxEpisode"; did you mean "maxEpisodes"?' <<'END'
{
    "tutorialEnabled": true,
    "maxEpisode": 8
}
END
own own/levels/1.json '5: modelPrototype.score: Tarrowby.LevelModel has no such field; did you mean "scores"?' \
    < <(exampleIn levels | sed 's/"scores"/"score"/')
# Problems that show only when the whole level is checked.
own own/levels/2.json '3: modelPrototype.movesLeft: The level needs moves' \
    '5: modelPrototype.boosters[3]: There is no booster "OvenMitBooster" to use in a level' \
    '24: #board.boardModel.layers[0][1]: The row has 5 cells, the others 6' \
    '32: #board.boardModel.layers[1][4]: The board has a letter that stands for nothing: ?' \
    < <(exampleIn levels | sed '/movesLeft/d; s/OvenMitt/OvenMit/; 0,/"\.\.xx\.\."/s//"..xx."/; s/1\*\*\*\*1/1**?*1/')
own own/levels/3.json '16: #board.blockGoalSet.goals: The level needs goals' \
    < <(exampleIn levels | sed '/"blockDetector"/d')
# A level with these can be played, but hardly as it was meant.
own own/levels/4.json '5: modelPrototype.scores[1]: This star takes 500 points, the one before it 1000' \
    '17: #board.blockGoalSet.goals[0].count: The goal asks for nothing' \
    < <(exampleIn levels | sed 's/5000/500/; s/"count": 2/"count": -2/')
# No problem: the level's ovens spill the sugar that its goal asks for.
change levels/049.json '/goals.Sugar/s/"count": [0-9]*/"count": 0/'
# Without its first layer, which is empty, the others stand in the wrong place.
change levels/005.json '/"layers"/{n;d}' '#board.boardModel.layers[0]: Piece belongs into layers[1]'
change levels/007.json '/"layers"/,/^            \],$/d' '#board.boardModel.layers: The board has no layer for its pieces'
# The boards of the second engine.
change minigames/029.json 's/"xx\*\*\*\*\*xx"/"?x*****x"/' \
    'pictures[0].rows[8]: The row has 8 cells, the others 9' 'pictures[0].rows[8]: The legend has no "?"'
change minigames/040.json 's/"moves": [0-9]*/"moves": 0/; /"pictures"/,/^    \],$/d' 'moves: The level needs moves' \
    'pictures: The level needs pieces'
own own/lists/lossTexts.json '3: Expected a comma or the end of the object' <<'END'
{
    "type": "ListPart"
    "entries": []
}
END
# An entry's keys are known only to the list that gathers it.
own own/first/lists/lossTexts.json \
    '4: object.components.LoseLevelPopup.goalTexts[0].gaol: Tarrowby.LoseLevelPopup.GoalText has no such field; did you mean "goal"?' <<'END'
{
    "type": "ListPart",
    "order": -1000,
    "entries": [{ "gaol": "Jug", "text": "lose_level_body_jug" }]
}
END
# From here on nothing is a mistake: names that designers make up, what only works with other data, and the example of
# the README.
exampleIn backend/calendar >content/backend/calendar/example.json
# Files that editors and desktops leave behind.
touch content/backend/inbox/._welcome.json
ln -s ann@host content/configuration/roots/.#game.json
ln -s .. content/daily/content
ln -s . content/backend/backend
ln -s self.json content/daily/self.json
quest 's/"data"/"expiration": { "eval": "ts >= expiresAt + 259200000" }, "data"/'
quest 's/stats.beatenLevels - start/pvp[\\"{id}\\"].beatenLevels/'
event shopFlyer 's/"shop"/"ourOwnShop"/'
event sugarSprint 's/"preLevels"/"shadowBotCeil": 3, &/'
event ladderSale 's/"then"/"andSoOn"/'
event crownRace '0,/"race_help"/s//"ladder_step_60"/'
slip store/screen/roots/storeLayout.json events/five-wins/roots/storeLayout.json \
    's/"itemID": "more", \("type": "StoreMoreButton"\)/\1, "itemID": "evenMore"/'
# A class may log without being described, an asset type may serve several classes, and a model may stand in its list.
change configuration/roots/logging.json 's/{/& "Tarrowby.PopupSequencer": 0 /'
change pexlar/tools/deletion/lists/assetTypes.json 's/PexlarTavroResource/Resource/'
change events/airships-by-day/lists/mapIdlePopups.json '0,/Tarrowby.AirshipChasePVPModel/s//starterPack/'
for root in abGroups logging offlineExperiments; do
    slip configuration/roots/game.json "backend/config/$root.json" 's/.*/{ "ourOwnTest": 2 }/'
done
slip backend/config/asset.json backend/config/asset.json 's/"b": {/& "themes\/winter": { "@bundle": "autumn" },/'

# The copied events would run beside the real ones, so they become samples.
sed -i '/"isSample"/d; 1s/{/& "isSample": true,/' content/backend/calendar/{example,quest*,event*}.json
"$program" --content content --data player --frames 1 2>>said
diff <(sort expected) <(sed '/^Error: \(backend.calendar.\)\?own/!{s/\.json:[0-9]*:/.json:/; s/; \(free\|next free\|no other day\)[ :].*//}' said | sort)
