"""Random recurrence rules, each with the dates that dateutil expands it to, as one JSON list."""
import json
import random
from datetime import datetime

from dateutil import rrule

CODES = ["MO", "TU", "WE", "TH", "FR", "SA", "SU"]
FORM = "%Y/%m/%d %H:%M:%S"
draw = random.Random(12)


def case():
    freq = draw.choice(["DAILY", "WEEKLY", "MONTHLY"])
    start = datetime(draw.randint(2019, 2032), draw.randint(1, 12), draw.randint(1, 28), draw.choice([0, 0, 9, 23]))
    days = draw.sample(range(7), draw.randint(0, 4))
    # Either all days have an ordinal or none: dateutil takes a mix as two conditions that both must hold.
    ordinal = draw.choice([None, None, 1, 3, 5, -1, -2]) if freq == "MONTHLY" else None
    positions = draw.sample([1, 2, -1, -2], draw.randint(0, 2)) if freq == "MONTHLY" and days and not ordinal else []
    rule = {
        "start": start.strftime(FORM),
        "freq": freq,
        "interval": draw.randint(1, 5),
        "count": draw.randint(1, 25),
        "byDay": [f"{ordinal or ''}{CODES[day]}" for day in days],
        "bySetPos": positions,
    }
    dates = rrule.rrule(getattr(rrule, freq), start, rule["interval"], rrule.MO, rule["count"],
                        byweekday=[rrule.weekday(day, ordinal) for day in days] or None, bysetpos=positions or None)
    return {"rule": rule, "dates": [date.strftime(FORM) for date in dates]}


print(json.dumps([case() for _ in range(600)]))
