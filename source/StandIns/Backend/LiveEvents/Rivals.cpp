/*
 * Draws rivals at random from the known players and computes their scores from a seed, so that no
 * score has to be stored.
 */
#include "StandIns/Backend/LiveEvents/Rivals.h"

#include "StandIns/Backend/Accounts/People.h"
#include "StandIns/Backend/Protocol/Trees.h"

#include <algorithm>
#include <cmath>

namespace StandIns {

std::vector<std::string> Rivals::Draw(size_t count, std::string_view player) {
    std::vector<std::string> ids;
    for (const People::Person &person : frame.Get<People>().Players())
        if (person.id != player)
            ids.push_back(person.id);
    RandomGenerator random = frame.NewRandom();
    ShuffleList(ids, random);
    ids.resize(std::min(count, ids.size()));
    return ids;
}

int32_t Rivals::ScoreAfter(double share, int32_t highest, const Value &seed) {
    // A chance of 123456 gives skill 0.457 and haste 0.623. With a highest score of 100, this
    // rival ends at 45.
    const int32_t chance = VersionOf(seed);
    const double skill = double(chance % 1000 + 1) / 1000, haste = 0.5 + double(chance / 1000 % 1000) / 1000;
    return int32_t(highest * skill * std::pow(std::clamp(share, 0.0, 1.0), haste));
}

BACKEND_SERVICE(Rivals)

}
