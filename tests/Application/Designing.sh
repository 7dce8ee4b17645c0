#!/usr/bin/env bash
# What designers read who have made a slip: a line for each, with its place.
set -u
program=$1
project=$PWD
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
cd "$folder"
export TMPDIR=$folder SDL_AUDIODRIVER=dummy SDL_VIDEODRIVER=offscreen
cp -rs "$project/content" content
# The real content has none. After that it is only looked at again because it changes.
"$program" --content content --data player --frames 1 2>&1 | grep . && exit 1

# slip FILE OTHER CHANGE [LINE...]: the other file is a copy with one change, of which the program has to say that.
slip() {
    mkdir -p "$(dirname "content/$2")"
    # It may be a link to the real one.
    rm -f "content/$2"
    sed "$3" "$project/content/$1" >"content/$2"
    cmp -s "content/$2" "$project/content/$1" && echo "$3 changes nothing in $1" >>said
    for line in "${@:4}"; do
        echo "Error: ${2%.json}.json:$line" >>expected
    done
}
# Of a quest, a user event, and any other file.
quest() { slip backend/calendar/fiveWins.json "backend/calendar/quest$((++count)).json" "$@"; }
event() { slip "backend/calendar/$1.json" "backend/calendar/event$((++count)).json" "${@:2}"; }
change() { slip "$1" "$@"; }

count=0
quest 's/"target"/"targets"/' '10: A requirement has no key "targets"; did you mean "target"?'
quest 's/eval": "stats.beatenLevels/eval": "stats.beatenLevel/' \
    '10: The player'\''s "stats" have no "beatenLevel"; did you mean "beatenLevels"?'
quest 's/ - start/ -/' '10: "stats.beatenLevels -" is no expression: Expression error: Stack underflow!'
quest 's/"FiveWins"/"FifeWins"/' '8: There is no model "FifeWins" in any list of models; did you mean "FiveWins"?'
quest 's/SpoonBooster/SponBooster/' '11: Nothing is called "SponBooster"; did you mean "SpoonBooster"?'
quest 's/"data"/"date"/' '12: A quest has no key "date"; did you mean "data"?'
quest 's/"length"/"lenght"/' '1: It needs a length' '4: There is no key "lenght"; did you mean "length"?'
quest 's/"repeat":/"repeat"/' '5: Expected a colon behind the name'
quest 's/"task"/"tsak"/' '6: No other entry is in the group "tsak"; did you mean "task"?'
quest 's/"amount": 1/"amount": -1/' "11: An amount can't be negative"
quest 's/SpoonBooster/Spoon/' '11: There is no reward "Spoon"'
quest 's/"target": 5/"target": "five"/' '10: A target has to be a number'
event shopFlyer 's/"maxAutoPopup"/"maxAutoPopups"/; s/_text"/_txt"/' \
    '13: Nothing is called "flyer_shop_txt"; did you mean "flyer_shop_text"?' \
    '17: There is no setting "maxAutoPopups"; did you mean "maxAutoPopup"?'
event collection 's/"piece": 100/"pieces": 100/' '16: "pieces" is none of the event'\''s scoring types'
event twoOffers 's/two_offers_1/two_offers_7/' \
    '15: The store'\''s "skus" don'\''t have "com.pelloq.tarrowby.two_offers_7", so nobody can buy it; did you mean "com.pelloq.tarrowby.two_offers_1"?'
event moonlight 's/"LargeChest": 1/"LargeChest": -1/' "12: An amount can't be negative"
# Numbers that make no sense.
quest 's/"level": 10/"level": 0/; s/"amount": 1/"amount": 0/' '2: The first level is 1' '11: A reward of 0 is none'
quest 's/"level": 10/"level": "ten"/' '2: Property type mismatch. Expected=Int32 Found=String'
quest 's/"length": 7/"length": -7/' '4: Its length is too short'
event moonlight 's/"LargeChest": 1/"LargeChest": 0/; s/"duration": /&-/' \
    '12: A reward of 0 is none' "16: A duration can't be negative"
event picnicBasket 's/"after": /&-/; s/"quantity": 500/"quantity": 0/' \
    "6: A time can't be negative" '20: A reward of 0 is none'
event sweetRace 's/"to": 1,/"to": 0,/' '14: Nothing lies between "from" and "to"'
event collection 's/"Coins"/"Coin"/' '13: There is no reward "Coin"; did you mean "Coins"?'
event moonlight 's/airships.airship_moon/airships.airship_mon/' \
    '7: Nothing is called "airship_mon"; did you mean "airship_moon"?'
event shopFlyer 's/"store"/"shop"/' '21: No link is called "shop"'
# What is of another kind, at any depth.
event stampCard 's/\["loseStreak.*\]/"levelWin"/' '8: userEvent.scoring.types: expected a list, found a text'
event stampCard 's/"max_heart": 5/"max_heart": []/' '21: hearts_settings.max_heart: expected a number, found a list'
event honeyRace 's/"groupSize": 10/"groupSize": "ten"/' '11: competition.groupSize: expected a number, found a text'
quest 's/"isFeatured": 3/"isFeatured": "yes"/' '12: isFeatured: expected a number, found a text'
event honeyWords '21s/anyWinGuessAmount/anyWinGuessAmuont/; 39s/3,/"long",/' \
    '21: There is no setting "anyWinGuessAmuont"; did you mean "anyWinGuessAmount"?' \
    '39: tasks[0].hintWords[0].wordLength: expected a number, found a text'
event moonlight 's/"start": .*/"start": "2027-01-01",/' \
    '3: "start" has to be a time in days after the first start, such as 7, or "1.12:00"'
# The steps of another event, and an entry that lies too deep.
slip backend/calendar/chestnutTime.json backend/calendar/winterTime.json 's/"length": 3/"length": 2/' \
    '21: The quest "chestnutTime1" belongs to chestnutTime'
slip backend/calendar/fiveWins.json backend/calendar/later/fiveWins.json 's/"until": 20/"until": 21/' \
    '1: Nothing reads this file'
# Another event's setting, and one that the event can't do without.
event crownRace 's/"personalRewards"/"prizeInventory"/' '38: There is no setting "prizeInventory"'
event twoOffers 's/"theme_key"/"theme_keys"/' '8: The sale of two offers lacks its setting theme_key' \
    '12: There is no setting "theme_keys"; did you mean "theme_key"?'
# Within a dictionary, also where designers make up the keys.
event marzipanPiggy 's/"priceMultiplier": 100/"priceMultiplier": "15m"/' \
    '20: coinsPerDollarCalculation.priceMultiplier: expected a number, found a text'
event islandPass '0,/"tiers"/s//"tier"/' '64: There is no setting "tier"; did you mean "tiers"?'
# An amount anywhere in them would take the whole event away.
change backend/calendar/candiedOrchard.json 's/"key": "Coins", "quantity": 100/"key": "Coins", "quantity": "15m"/' \
    '77: tasks[2].rewards.coins.quantity: expected a number, found a text'
change backend/calendar/chocolateBox.json '16s/"amount": 5/"amount": "15m"/' \
    '16: chocolateBoxRail.railItems[0].amount: expected a number, found a text'
change backend/calendar/ladderSale.json '18s/[][]//g' \
    '18: laddersConfig.first.ladderTiers[0].rewards: expected a list, found a dictionary'
quest 's/"amount": 1/"amount": "15m"/' '11: quest.rewards.prize.amount: expected a number, found a text'
# What an event can't do without, and a requirement that nobody meets.
event moonlight '/"scoring"/d' '10: "levelWin" is none of the event'\''s scoring types' \
    '11: "levelWin" is none of the event'\''s scoring types'
event moonlight '11s/atScores/atScore/' '11: A reward has no key "atScore"; did you mean "atScores"?'
event rainbowCakeBoard 's/"groupSize"/"groupsize"/' '13: "pvp" has no key "groupsize"; did you mean "groupSize"?'
event stampCard 's/"levelLose"\]/"levelWins"]/' '8: Nothing counts "levelWins"; did you mean "levelWin"?'
event bakersBoard 's/"eventCategory"/"category"/' '10: A user event has no key "category"'
event honeyRace 's/"LargeChest", "amount"/"LargeChest", "quantity"/' '14: A reward has no key "quantity"'
event shopFlyer '/"className"/d' '8: A user event needs a "className" in its "data", or it never appears'
event shopFlyer 's/ModularFlyerGemModel/FiveWins/' \
    '9: "FiveWins" plays out no user event, so this one never appears'
quest 's/eval": "stats.beatenLevels - start/eval": "stats.level/' \
    '10: The player'\''s "stats" have no "level"'
quest '7a"xPromoGameId": "other", "unlock": { "eval": "stats.level", "target": 5 },'
# Of other files.
change configuration/roots/game.json 's/maxEpisodes/maxEpisode/' \
    '1: Nothing reads "maxEpisode"; did you mean "maxEpisodes"?'
slip configuration/roots/game.json events/five-wins/roots/game.json 's/8/9/' '1: Episode 9 has no island with a name'
change store/screen/roots/storeLayout.json 's/"itemID": "row_breaker"/"itemID": "row_braker"/' \
    '189: No item for sale is called "row_braker"; did you mean "row_breaker"?'
change offers/roots/offers.json 's/"TEAMS"/"TEAM"/; s/"winLevel"/"winLevl"/; s/team_1"/team_7"/' \
    '55: There is no kind of offers "TEAM"; did you mean "TEAMS"?' \
    '58: There is no place for offers "winLevl"; did you mean "winLevel"?' \
    '61: The store'\''s "skus" don'\''t have "com.pelloq.tarrowby.team_7", so nobody can buy it; did you mean "com.pelloq.tarrowby.team_1"?'
change backend/inbox/welcome.json 's/"Coins"/"Coin"/; s/50/"many"/' \
    '1: No message has the type "Coin"; did you mean "Coins"?' '1: data.quantity: expected a number, found a text'
slip backend/inbox/welcome.json backend/player-inbox/reward.json 's/"type": "adminGift"/"dataType": "team_rewards", "ttl": 9/' \
    '1: No message has the type "team_rewards"; did you mean "team_reward"?' '1: There is no key "subject"'
slip backend/inbox/welcome.json backend/player-inbox/gift.json \
    's/.*/{ "dataType": "team_reward", "ttl": 60, "data": { "RewardKey": "Coin", "Quantity": 50 } }/' \
    '1: There is no reward "Coin"; did you mean "Coins"?'
change backend/campaigns/gift.json \
    's/map_entry/map_enter/; s/"gift", "data"/"gifts", "data"/; s/"Coins"/"Coin"/; s/"popup": "gift"/"popup": "gifts"/' \
    '2: No campaign comes at "map_enter"; did you mean "map_entry"?' \
    '7: There is no kind of campaign "gifts"; did you mean "gift"?' \
    '7: There is no reward "Coin"; did you mean "Coins"?' \
    '7: There is no popup "gifts"; did you mean "gift"?'
# What goes out to all players.
slip configuration/roots/game.json backend/config/game.json 's/8/"many"/' \
    '1: maxEpisodes: expected a number, found a text'
slip economy/roots/smallFeature.json backend/config/smallFeature.json 's/"maxRegen": 5/"maxRegen": 6/' \
    '1: heartConfig.maxRegen is 6, but there can only be 5 hearts'
change backend/administration/actions.json \
    's/"game.maxEpisodes", 3//; s/"game.maxEpisodes", 6/"game.maxEpisodes", "six"/; s/level-30"/level-3"/; 54s/prefab/pre/' \
    '10: Its "deltas" must be a list such as [["game.maxEpisodes", 9]]' \
    '22: game.maxEpisodes: expected a number, found a text' \
    '32: There is no subpopulation "beyond-level-3"; did you mean "beyond-level-30"?' \
    '54: type: expected one of configChange, pvp, leaderboard, gemEvent, prefabSale, sale, storefront, webLink, xpromo, gift, mapBadge, crmCustomAction, quest'
change backend/administration/modifications.json '5s/QA/Release/; s/"three-islands"/"three-island"/; s/"newcomers"\]/"newcomer"]/' \
    '5: state: expected one of Setup, QA, QAApproved, PendingRelease, Released, PendingHotfix, PendingRemove, Removed, PendingRerelease' \
    '8: There is no action "three-island"; did you mean "three-islands"?' \
    '19: There is no cohort "newcomer"; did you mean "newcomers"?'
change backend/config/levelDeltas.json 's/"moveAdjustment": 1/"moveAdjustment": "one"/' '1: Not a valid value: "one"'
slip configuration/roots/game.json backend/config/userEvents.json 's/.*/{ "shopFlier": { "maxAutoPopup": 2 } }/' \
    '1: shopFlier: the calendar has no such user event'
slip configuration/roots/game.json events/ten-wins/roots/game.json \
    's/.*/{ "episodeUnlockSchedule": [{ "episode": 12, "timestamp": 1 }] }/' '1: Episode 9 has no island with a name'
change economy/roots/dailySpinnerV2.json 's/"weight": [0-9]*/"weight": 0/' \
    '1: No payout in rewardPayoutTable has a weight, so the wheel is empty. "enabled" takes it away'
change backend/campaigns/news.json 's/"triggers"/"trigger"/; s/unlockedLevelId/unlockedLevlId/' '1: It needs "triggers"' \
    '2: There is no key "trigger"; did you mean "triggers"?' \
    '4: The game doesn'\''t tell "unlockedLevlId" of its players; did you mean "unlockedLevelId"?'
change backend/campaigns/warm-bread.json 's/"limit"/"limits"/; s/"popup"/"popups"/; s/"bundle"/"bundles"/' \
    '6: There is no key "limits"; did you mean "limit"?' \
    '9: action.data: It needs "bundle"' \
    '14: There is no key "popups"; did you mean "popup"?'
slip configuration/roots/game.json backend/config/gmae.json 's/^/ /' \
    '1: No part of the configuration is called "gmae"; did you mean "game"?'
change map/world/IslandDictionary.json 's/episode_name_8/episode_name_7/'
slip configuration/roots/game.json events/six-wins/roots/game.json 's/^/ /' \
    '1: map/world/IslandDictionary.json lacks the island of episode 8'
change economy/storeitem/ExtremePack1.json 's/"storekitSku": ".*_1"/"storekitSku": "com.pelloq.tarrowby.extreme_7"/' \
    '5: The store'\''s "skus" don'\''t have "com.pelloq.tarrowby.extreme_7", so nobody can buy it; did you mean "com.pelloq.tarrowby.extreme_1"?'
change economy/storeitem/Hearts1.json 's/"cost": /&-/' "3: A price can't be negative"
change economy/storeitem/Hearts2.json 's/"Hearts"/"Haerts"/' '3: There is no reward "Haerts"; did you mean "Hearts"?'
change events/five-wins/Main.json 's/five_wins_text/five_wins_txt/' \
    '9: There is no text "five_wins_txt"; did you mean "five_wins_text"?'
change economy/storeitem/HeartRefill.json 's/"Coins"/"Coinz"/' '3: There is no reward "Coinz"; did you mean "Coins"?'
change levels/002.json 's/"movesLeft"/"movesleft"/' '3: Nothing reads "movesleft"; did you mean "movesLeft"?'
change levels/004.json 's/"movesLeft": /&-/; 0,/"count": /s//&-/' "4: An amount can't be negative" "17: An amount can't be negative"
# Nobody opens these before a player comes there.
change levels/003.json 's/\("movesLeft": .*\),/\1/' '5: Expected a comma or the end of the object'
change events/big-order/Main.json 's/icons.trophy/&s/' \
    '15: There is no file "pictures/icons/trophys"; did you mean "pictures/icons/trophy"?'
slip events/five-wins/lists/popups.json events/six-wins/lists/popups.json 's/five-wins/big-order/' \
    '4: The id 30001 stands in events/five-wins/lists/popups.json already'
change levels/001.json 's/"vvvvvvv"/"v.vvvvv"/' '16: Column 1 has no spawner, and runs dry'
change board/Legend.json 's/"S": { "block/"R": { "block/' '66: "R" stands here twice, and only the last one counts; free: G, H, L, M, T, d, f, g, h, m, n, t, w, y, z'
change pexlar/keys/Keys.json 's/"Crate", "keyInfo": { "keyCodeStart": "C"/"Crate", "keyInfo": { "keyCodeStart": "B"/' '30: "Crate" has the key of "Belt"; free: A, C, Q, Z'
slip events/five-wins/lists/popups.json events/five-wins/lists/popup.json 's/30001/30099/' \
    '1: No list gathers "lists/popup"; did you mean "lists/popups"?'
slip events/five-wins/texts/en_us.json events/six-wins/texts/en_us.json 's/_text"/_other"/' \
    '4: The text "five_wins_title" stands in events/five-wins/texts/en_us.json already' \
    '6: The text "five_wins_on_win" stands in events/five-wins/texts/en_us.json already'
# Neither what a designer makes up himself is a slip, nor what only works with data, nor the example of the README.
sed -n '/^```json$/,/^```$/{//!p}' "$project/content/backend/calendar/README.md" >content/backend/calendar/example.json
quest 's/"data"/"expiration": { "eval": "ts >= expiresAt + 259200000" }, "data"/'
quest 's/stats.beatenLevels - start/pvp[\\"{id}\\"].beatenLevels/'
event shopFlyer 's/"shop"/"ourOwnShop"/'
event sugarSprint 's/"preLevels"/"shadowBotCeil": 3, &/'
event ladderSale 's/"then"/"andSoOn"/'
slip store/screen/roots/storeLayout.json events/five-wins/roots/storeLayout.json \
    's/"itemID": "more", \("type": "StoreMoreButton"\)/\1, "itemID": "evenMore"/'
slip backend/config/asset.json backend/config/asset.json 's/"b": {/& "themes\/winter": { "@bundle": "autumn" },/'

"$program" --content content --data player --frames 1 2>>said
diff <(sort expected) <(sort said)
