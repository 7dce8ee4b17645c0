/*
 * Turns the program's arguments into an Options by means of one table, whose rows hold an option's
 * name, the form of its value, its help and a function that stores the value. Options::Parse looks
 * up each argument there and lets the form of the value decide how many of the next arguments
 * belong to it. Options::Usage prints the same rows, so a new option needs just a new row. Bad
 * input ends in an ArgumentError, which main() answers with the usage text and exit code 2.
 */
#include "Application/Options.h"

#include "Foundation/Format.h"
#include "Foundation/Numbers.h"
#include "Foundation/Text.h"
#include "Foundation/Uri.h"

namespace Tarrowby {

namespace {

// Parse reads the brackets and dots in `value` as well, so rewording them for the usage text also
// changes what the option accepts.
struct Option {
    std::string_view name;
    // The value after the name, as the usage text shows it: "FILE" is required, "[FILE]" optional, and "[FILE...]" may
    // be several. Empty for options without a value.
    std::string_view value;
    // The option's line in the usage text; an option without one isn't listed.
    std::string_view help;
    // Runs once for each value, or once with an empty text if there is none. As a plain function
    // pointer it takes only lambdas that capture nothing.
    void (*apply)(Options &options, const std::string &value);
};

// Parse asks this only about optional and repeated values. A required value is taken even if it
// begins with "--".
bool IsOption(std::string_view argument) { return argument.starts_with("--"); }

// By default 0 is refused, since in fields such as `frames` and `serve` it means that the option
// wasn't given. --delay passes 0 as `least`, because an answer may take no time.
int32_t ParseCount(const std::string &text, int32_t least = 1) {
    const auto count = TryParse<int32_t>(text, NumberStyle::Digits);
    if (!count || *count < least)
        throw ArgumentError(Format("\"{0}\" is not a count", text));
    return *count;
}

Vector2Int ParseSize(const std::string &text) {
    // Without an "x", find() gives npos, and npos + 1 wraps around to 0. The limit keeps "540"
    // from being read as 540 by 540.
    const size_t cross = std::min(text.find('x'), text.size());
    // For "540x960", `cross` is 3, which gives "540" and "960". The second limit keeps substr()
    // from throwing std::out_of_range if there is no "x"; the height is then an empty text.
    return {ParseCount(text.substr(0, cross)), ParseCount(text.substr(std::min(cross + 1, text.size())))};
}

void ChooseBackend(Options &options, const std::string &text) {
    // Set either way, so that an address given after "none" puts the game online again.
    options.isOffline = text == "none";
    const Uri address = Uri::TryParse(text).value_or(Uri());
    if (!options.isOffline && (!address.IsWeb() || !address.Query().empty() || !address.Fragment().empty()))
        throw ArgumentError(Format("\"{0}\" is not the address of a backend", text));
    // Servers takes any text here that isn't empty as the sign to use another backend than the
    // built-in one.
    options.backend = address.AbsoluteUri();
}

int32_t ParsePort(const std::string &text) {
    // Accepts 1 to 65535. ParseCount has already refused 0, with which Run would not serve at all.
    if (ParseCount(text) > UINT16_MAX)
        throw ArgumentError(Format("\"{0}\" is not a port", text));
    return ParseCount(text);
}

// Sets how many seconds the phone's services take to answer: "store=3,adverts=never". A time without a name is for all
// other services.
void DelayPhone(Options &options, const std::string &text) {
    // Entries before a faulty one are already set when it throws, but Parse then drops the whole
    // Options.
    for (const std::string &entry : Split(text, ",")) {
        const size_t equals = entry.find('=');
        const std::string time = equals == entry.npos ? entry : entry.substr(equals + 1);
        // `Never` goes through the check below like a typed number, so it must not be negative.
        const std::optional<float> seconds = time == "never" ? StandIns::SlowAnswers::Never : TryParse<float>(time);
        if (!seconds || *seconds < 0)
            throw ArgumentError(Format("\"{0}\" is no number of seconds", time));
        // In "store=3", `equals` is 5, so the name is "store" and the time "3". Both "3" and "=3"
        // set the delay of the empty name.
        options.phone.SetDelay(equals == entry.npos ? "" : entry.substr(0, equals), *seconds);
    }
}

// The usage text keeps this order. Most options overwrite what an earlier use stored, but --tour
// and --format add to their lists, and --autoplay replaces the tours named before it.
constexpr Option known[] = {
    {"--frames", "N", "end after N frames",
     [](Options &options, const std::string &value) { options.frames = ParseCount(value); }},
    {"--size", "WxH", "open the window with this size",
     [](Options &options, const std::string &value) { options.size = ParseSize(value); }},
    {"--screenshot", "FILE", "write the last frame to this PNG file",
     [](Options &options, const std::string &value) { options.screenshot = value; }},
    {"--data", "FOLDER", "keep saved files in this folder",
     [](Options &options, const std::string &value) { options.data = value; }},
    {"--content", "FOLDER", "take the content from this folder",
     [](Options &options, const std::string &value) { options.content = value; }},
    {"--backend", "URL", "talk to this backend, not the built-in one; \"none\" plays offline", ChooseBackend},
    {"--serve", "PORT", "run the built-in backend alone",
     [](Options &options, const std::string &value) { options.serve = ParsePort(value); }},
    {"--link", "URL", "open the game with this link, such as a friend's invitation",
     [](Options &options, const std::string &value) { options.link = value; }},
    {"--debug", "", "show the developers' tools: F1 opens their menu, F2 their canvas",
     [](Options &options, const std::string &) { options.isDebugging = true; }},
    {"--demo", "NAME", "show a scene of content/scenes/demos, such as kit",
     [](Options &options, const std::string &value) { options.demo = value; }},
    {"--editor", "", "open the designers' workbench, which edits the content",
     [](Options &options, const std::string &) { options.wantsEditor = true; }},
    {"--level", "N", "play this level as a new player, whose progress is not kept",
     [](Options &options, const std::string &value) { options.level = value; }},
    {"--tour", "[NAME...]", "play tests/tours/NAME.tour without a window; without a name, first.tour",
     [](Options &options, const std::string &value) { options.tours.push_back(value.empty() ? "first" : value); }},
    {"--autoplay", "", "a tour that plays one level (--level) as well as it can",
     [](Options &options, const std::string &) { options.tours = {"steps/autoplay"}; }},
    {"--watch", "", "show the tour in a window, at the speed of play",
     [](Options &options, const std::string &) { options.isWatched = true; }},
    {"--screenshots", "FOLDER", "keep the tour's pictures there",
     [](Options &options, const std::string &value) { options.screenshots = value; }},
    {"--delay", "MS", "let each answer of the tour's backend take so many milliseconds, not 500",
     [](Options &options, const std::string &value) { options.delay = ParseCount(value, 0); }},
    {"--phone-delay", "S", "let each answer of the tour's phone take so many seconds: 3, never or store=3,adverts=0.5",
     DelayPhone},
    {"--every-button", "", "wherever the tour taps, try each other button, and name those that do nothing",
     [](Options &options, const std::string &) { options.triesEveryButton = true; }},
    {"--check-prizes", "", "after the tour, restart the game wherever a prize was not shown yet, and check that it is",
     [](Options &options, const std::string &) { options.checksPrizes = true; }},
    {"--other-device", "SCRIPT", "whenever the tour restarts the game, another device first plays steps/visits/SCRIPT",
     [](Options &options, const std::string &value) { options.otherDevice = value; }},
    {"--steps", "", "list the steps that tours can take",
     [](Options &options, const std::string &) { options.wantsSteps = true; }},
    {"--simulate", "LEVEL", "play a level many times without a window, and tell how it went",
     [](Options &options, const std::string &value) { options.simulate = value; }},
    {"--games", "N", "simulate N games",
     [](Options &options, const std::string &value) { options.games = ParseCount(value); }},
    {"--seed", "S", "the seed of the first simulated game, of the tour or of --bake",
     [](Options &options, const std::string &value) { options.seed = ParseCount(value); }},
    {"--greedy", "", "simulate a player who takes the best move, not a random one",
     [](Options &options, const std::string &) { options.isGreedy = true; }},
    {"--pet", "NAME", "with --simulate or --autoplay: this pet comes along, and acts as soon as it can",
     [](Options &options, const std::string &value) { options.pet = value; }},
    {"--bake", "NAME", "record the falls of a drop board anew, such as events/sugar-drop/Drops",
     [](Options &options, const std::string &value) { options.bake = value; }},
    {"--format", "[FILE...]", "format content files; without names, all of them",
     [](Options &options, const std::string &value) {
         options.wantsFormat = true;
         // An empty list of files stands for all content, so the empty text of a bare --format
         // must not get into it.
         if (!value.empty())
             options.files.push_back(value);
     }},
    {"--help", "", "show this text", [](Options &options, const std::string &) { options.wantsHelp = true; }},
};

}

// Expects the arguments without the program's name. They apply from left to right; whether options
// fit together isn't checked here but in Run.
Options Options::Parse(std::span<const char *const> arguments) {
    Options options;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string_view name = arguments[i];
        // Compares whole names, so neither "--frame" nor "--frames=3" finds "--frames".
        const Option *option = std::ranges::find(known, name, &Option::name);
        if (option == std::end(known))
            throw ArgumentError(Format("There is no option {0}", name));
        const bool isOptional = option->value.starts_with('[');
        // After --tour, a following "--watch" is the next option, so the tour gets an empty text
        // and becomes "first". After --data, the same word would be the folder.
        const bool hasValue =
            !option->value.empty() && i + 1 < arguments.size() && !(isOptional && IsOption(arguments[i + 1]));
        if (!hasValue && !option->value.empty() && !isOptional)
            throw ArgumentError(Format("{0} needs {1}", name, option->value));
        // Moves `i` onto the value, so that the outer loop goes on behind it.
        option->apply(options, hasValue ? arguments[++i] : "");
        // With "--tour a b --watch", "a" is applied above and "b" here, and "--watch" ends the
        // loop. If there was no first value, this loop doesn't run either.
        while (option->value.ends_with("...]") && i + 1 < arguments.size() && !IsOption(arguments[i + 1]))
            option->apply(options, arguments[++i]);
    }
    return options;
}

std::string Options::Usage() {
    std::string usage = "Usage: tarrowby [options]\n";
    // The longest entry, "--other-device SCRIPT", has 21 characters and so just fits the column of
    // 22; a longer one would push its help out of line.
    for (const Option &option : known) {
        if (!option.help.empty())
            usage += Format("  {0,-22}{1}\n", Format("{0} {1}", option.name, option.value), option.help);
    }
    return usage;
}

}
