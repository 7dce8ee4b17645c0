/*
 * Keeps the phrases that tours can use and matches written lines against them. Each TourVocabulary
 * enters itself under its topic in one shared map, and reading, listing and start hooks all walk
 * that map. Reading splits a line into words, tries the patterns, and returns a pointer to the
 * best phrase with its arguments still as text. The arguments become numbers, times or game texts
 * only when they are asked for, so a text by key follows the translation of that moment.
 */
#include "Application/Tours/TourVocabulary.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"
#include "Hostside/Frames/SteppedTime.h"
#include "Hostside/Text/RichText.h"

#include <algorithm>
#include <map>

namespace Tarrowby {

namespace {

using Words = std::span<const std::string_view>;

// The space at the end keeps words such as "the texture" from counting.
constexpr std::string_view textByKey = "the text ";

// Vocabularies are global objects in several files, whose order of construction is not fixed. A
// static inside a function exists as soon as the first of them needs it. The map sorts by topic,
// so listing and matching don't depend on that order.
std::map<std::string_view, const TourVocabulary *> &Topics() {
    static std::map<std::string_view, const TourVocabulary *> topics;
    return topics;
}

std::optional<TimeSpan> ReadDuration(std::string_view text) {
    constexpr int64_t frame = SteppedTime::usualFrame.Ticks();
    // The first unit that the text begins with counts, so longer ones precede their beginnings:
    // "frames" before "frame", "ms" before "m". Otherwise "5ms" would be five minutes with a stray
    // "s".
    constexpr std::pair<std::string_view, int64_t> units[] = {{"frames", frame},
                                                              {"frame", frame},
                                                              {"ms", TimeSpan::TicksPerMillisecond},
                                                              {"s", TimeSpan::TicksPerSecond},
                                                              {"m", TimeSpan::TicksPerMinute},
                                                              {"h", TimeSpan::TicksPerHour},
                                                              {"d", TimeSpan::TicksPerDay}};
    TimeSpan sum;
    // Without spaces "2h 30m" is "2h30m"; each pass takes a count and its unit off the front, here
    // 2 hours and then 30 minutes. A count without a known unit makes the whole text invalid.
    for (std::string rest = Replace(text, " ", ""); !rest.empty();) {
        const size_t digits = std::min(rest.find_first_not_of("0123456789."), rest.size());
        const auto count = TryParse<double>(rest.substr(0, digits));
        rest.erase(0, digits);
        const auto unit = std::ranges::find_if(units, [&](const auto &each) { return rest.starts_with(each.first); });
        if (!count || unit == std::end(units))
            return {};
        sum += TimeSpan::FromTicks(Checked<int64_t>(*count * double(unit->second)));
        rest.erase(0, unit->first.size());
    }
    return sum;
}

std::optional<Value> ReadValue(std::string_view text) {
    try {
        return Json::Parse(text);
    } catch (const JsonError &) {
        return {};
    }
}

// Turns a failed parse into a failure that quotes what was written.
template <typename T>
T ReadAs(std::optional<T> read, std::string_view kind, const std::string &written) {
    if (!read)
        throw TourFailure(Format("{0} is no {1}", written, kind));
    return *std::move(read);
}

// Only the first letter decides, so a whole pattern can be passed to ask about its first word. The
// text must not be empty.
bool IsPlace(std::string_view word) { return IsUpper(word.front()); }

bool FitsPlace(std::string_view place, std::string_view text) {
    if (place == "NUMBER")
        return TryParse<int32_t>(text).has_value();
    if (place == "TIME")
        return ReadDuration(text).has_value();
    // Places with other names take any text.
    return place != "VALUE" || ReadValue(text).has_value();
}

// Whether the words fit the pattern; adds the arguments if they do. Each argument takes as few words as it can.
bool FitsPattern(Words pattern, Words words, std::vector<std::string> &arguments) {
    // Pattern and words must run out together. This makes a place at the end take all words that
    // are left.
    if (pattern.empty() || words.empty())
        return pattern.empty() && words.empty();
    if (!IsPlace(pattern.front()))
        return pattern.front() == words.front() && FitsPattern(pattern.subspan(1), words.subspan(1), arguments);
    // For "drag PLACE to PLACE" and "drag red cup to shelf", the first place tries "red", fails as
    // "cup" isn't "to", and then takes "red cup".
    for (size_t count = 1; count <= words.size(); ++count) {
        // The argument spans the original text between its words, spaces included, so all words
        // must be views of one text.
        arguments.emplace_back(words.front().begin(), words[count - 1].end());
        if (FitsPlace(pattern.front(), arguments.back()) &&
            FitsPattern(pattern.subspan(1), words.subspan(count), arguments))
            return true;
        // A failed attempt leaves the arguments as it found them, which the next, longer one
        // relies on.
        arguments.pop_back();
    }
    return false;
}

}

std::vector<std::string_view> SplitOutsideQuotes(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    bool isQuoted = false;
    // Runs one step past the last character, so that the end closes the last part as a separator
    // would. Quotes stay in the parts, and after an unclosed quote the rest is one part.
    for (size_t i = 0, begin = 0; i <= text.size(); ++i) {
        if (i == text.size() || (text[i] == separator && !isQuoted)) {
            if (i > begin)
                parts.push_back(text.substr(begin, i - begin));
            begin = i + 1;
        } else if (text[i] == '\\' && i + 1 < text.size()) {
            // Skips the character after a backslash, so \" doesn't end a quoted text.
            ++i;
        } else if (text[i] == '"') {
            isQuoted = !isQuoted;
        }
    }
    return parts;
}

// Returns the game's text without tags, as players see it.
static std::string GameText(std::string_view keyAndArguments) {
    const auto texts = Norvex::Services::Translation();
    // Until the game has loaded its texts, no label can show them. The key then stands in for its text.
    if (!texts)
        return std::string(keyAndArguments);
    constexpr std::string_view with = " with ";
    // Splits "KEY with 4, Robin" at the first " with ". Without it, the whole text is the key.
    const size_t gap = std::min(keyAndArguments.find(with), keyAndArguments.size());
    const std::string_view key = keyAndArguments.substr(0, gap);
    std::vector<std::string> filled;
    if (gap < keyAndArguments.size()) {
        // Each filling is read like an argument, so it can be quoted to hold a comma, or be "the
        // text KEY" itself.
        for (const std::string_view part : SplitOutsideQuotes(keyAndArguments.substr(gap + with.size()), ','))
            filled.push_back(TourArguments({Trim(part)}).Text(0));
    }
    const std::string text = texts->Translate(key);
    try {
        return ParseRichText(FormatList(text, std::vector<FormatArgument>(filled.begin(), filled.end()))).text;
    } catch (const FormatError &) {
        // The text has unfilled placeholders. No label ever shows those, so a tour's line "no text KEY" would always
        // pass.
        throw TourFailure(
            Format("\"{0}\" has more places: say what fills them, as in \"{1} with 4, Robin\"", text, key));
    }
}

bool TourArguments::IsText(size_t place) const {
    // at() checks the index first, so the plain access after it is in range.
    return written.at(place).starts_with('"') || written[place].starts_with(textByKey);
}

std::string TourArguments::Text(size_t place) const {
    if (written.at(place).starts_with(textByKey))
        return GameText(std::string_view(written[place]).substr(textByKey.size()));
    if (!written[place].starts_with('"'))
        return written[place];
    // A quoted text is read as a JSON string, which also resolves escapes such as \n.
    const Value text = ReadAs(ReadValue(written[place]), "text", written[place]);
    return std::string(text.AsText());
}

int32_t TourArguments::Number(size_t place) const {
    // What the place NUMBER took has passed this same parse in FitsPlace, so a failure here comes
    // from a place with another name. The same goes for TIME and VALUE below.
    return ReadAs(TryParse<int32_t>(written.at(place)), "number", written.at(place));
}

TimeSpan TourArguments::Time(size_t place) const {
    return ReadAs(ReadDuration(written.at(place)), "time", written.at(place));
}

Value TourArguments::Json(size_t place) const {
    return ReadAs(ReadValue(written.at(place)), "JSON value", written.at(place));
}

TourVocabulary::TourVocabulary(std::string_view topic, std::vector<TourStep> steps,
                               std::vector<TourCondition> conditions, void (*beforeStart)(Tour &))
    : topic(topic), steps(std::move(steps)), conditions(std::move(conditions)), beforeStart(beforeStart) {
    // The map keeps the object's address and nothing removes it, so a vocabulary must stay in
    // place as long as tours are read. emplace() keeps the first entry of a topic, so each topic
    // needs its own name.
    Topics().emplace(topic, this);
}

template <typename Phrase>
TourVocabulary::Reading<Phrase> TourVocabulary::Read(std::string_view text,
                                                     std::vector<Phrase> TourVocabulary::*phrases) {
    const std::vector<std::string_view> words = SplitOutsideQuotes(text, ' ');
    const std::string_view first = words.empty() ? "" : words.front();
    Reading<Phrase> best;
    // Starts below zero so that a pattern of places alone, which has no small words, can still
    // win.
    ptrdiff_t mostSmallWords = -1;
    std::vector<std::string_view> similar;
    for (const auto &[name, vocabulary] : Topics()) {
        for (const Phrase &phrase : vocabulary->*phrases) {
            // Patterns that begin with another small word can't fit and are skipped; those that
            // begin with a place must be tried for every line.
            const bool beginsAlike = phrase.pattern.substr(0, phrase.pattern.find(' ')) == first;
            if (!beginsAlike && !IsPlace(phrase.pattern))
                continue;
            const std::vector<std::string_view> pattern = SplitOutsideQuotes(phrase.pattern, ' ');
            const ptrdiff_t smallWords = std::ssize(pattern) - std::ranges::count_if(pattern, IsPlace);
            std::vector<std::string> arguments;
            // "drag cup to shelf" fits both "drag PLACE" (1 small word) and "drag PLACE to PLACE"
            // (2), and the second wins. On a tie the phrase found first stays, by topic and then
            // by order within it.
            if (smallWords > mostSmallWords && FitsPattern(pattern, words, arguments)) {
                // Points into the vocabulary's own list, which therefore must not change after it
                // is built.
                best = {&phrase, TourArguments(std::move(arguments))};
                mostSmallWords = smallWords;
            }
            if (beginsAlike)
                similar.push_back(phrase.pattern);
        }
    }
    if (!best.phrase)
        throw TourFailure(similar.empty() ? "There is no such step; --steps lists them"
                                          : "It fits none of\n  " + Join("\n  ", similar));
    return best;
}

TourVocabulary::Reading<TourStep> TourVocabulary::ReadStep(std::string_view text) {
    return Read(text, &TourVocabulary::steps);
}

TourVocabulary::Reading<TourCondition> TourVocabulary::ReadCondition(std::string_view text) {
    return Read(text, &TourVocabulary::conditions);
}

void TourVocabulary::RunStartHooks(Tour &tour) {
    for (const auto &[name, vocabulary] : Topics()) {
        if (vocabulary->beforeStart)
            vocabulary->beforeStart(tour);
    }
}

std::string TourVocabulary::Listing() {
    std::string listing;
    const auto add = [&](std::string_view lead, const auto &phrase) {
        // Pads the pattern to 42 columns. The trimming removes that padding where the help is
        // empty.
        listing += TrimEnd(Format("  {0,-42} {1}", Format("{0}{1}", lead, phrase.pattern), phrase.help)) + "\n";
    };
    for (const auto &[name, vocabulary] : Topics()) {
        listing += Format("{0}\n", name);
        for (const TourStep &step : vocabulary->steps)
            add("", step);
        for (const TourCondition &condition : vocabulary->conditions)
            add("expect ", condition);
    }
    return listing;
}

}
