#!/usr/bin/env python3
"""Simulates seasons of ten duels a day against computer pilots, for players of different skill.

  duels.py                   for each player: duels won, points with the cheapest stake, what a duel pays at each stake
  duels.py --pilots Sliver   the same with the computer pilots of up to another league

Reads Resources/Data/pvp.json. Exits with 1 if a goal is missed.
"""
import argparse
import random
import statistics
from collections import namedtuple

from model import quantile, read

DUELS = 28 * 10  # a season
LIVES = 3
PLAY = range(5, 186)  # seconds since the match scene has started
MOST_GOLD = 5000  # a duel in the long run; late battles bring about 3,200 each to a player who fights ten a day
LEAGUES = "Iron Bronze Sliver Gold Dinamond Hero Elite".split()

# Scores hardly matter: a pilot stays just ahead of the player, and a life is worth more than that. So this is how
# src/game/pvp/simulated_opponent.cpp decides the pilots' lives, and who flies in which league.
PILOTS = ((0, 6), (0, 6), (0, 9), (5, 11), (5, 12), (7, 16), (10, 19))  # rows of simulatedOpponents
LifeStep = namedtuple("LifeStep", "seconds roll lives_left")
LIFE_STEPS = (LifeStep((20, 39), (10, 99), 2), LifeStep((60, 99), (20, 99), 1), LifeStep((100, 119), (0, 49), 0))

# Lives lost a minute, as measured by LongDuelBalance, and the league that a season should reach.
Player = namedtuple("Player", "name lost_lives goal")
PLAYERS = Player("slow", 0.2, "Gold"), Player("modest", 0.1, "Dinamond"), Player("flawless", 0, "Elite")


def wins(strength, lost_lives, rng):
    deaths, now = [], PLAY.start
    while lost_lives and len(deaths) < LIVES:
        now += rng.expovariate(lost_lives / 60)
        deaths.append(now)
    lives, undecided = LIVES, list(LIFE_STEPS)
    for second in PLAY:
        if len(deaths) == LIVES and deaths[-1] <= second:
            return False
        for step in [s for s in undecided if second >= rng.randint(*s.seconds)]:
            undecided.remove(step)
            if rng.randint(*step.roll) >= strength:
                lives = step.lives_left
        if lives == 0:
            return True
    return LIVES - sum(death < PLAY.stop for death in deaths) > lives


def league(ladder, points):
    bound = 0
    for step in ladder:
        bound += step["areaPointRange"]
        if points <= bound:
            break
    return LEAGUES.index(step["league"])


def play_season(tables, player, stake, highest, rng):
    """Returns the duels won and the points."""
    won, points = 0, 0
    for _ in range(DUELS):
        rows = PILOTS[min(league(tables["PvPRankings"], points), highest)]
        pilot = tables["simulatedOpponents"][rng.randint(*rows)]
        is_won = wins(pilot["radioAI"], player.lost_lives, rng)
        won += is_won
        points = max(points + (stake if is_won else -stake), 0)
    return won, points


def main():
    a = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    a.add_argument("--pilots", choices=LEAGUES, default="Bronze", help="as maxFakeAILeague in the lobby")
    a.add_argument("--runs", type=int, default=50, help="seasons to average")
    a.add_argument("--seed", type=int, default=1)
    o = a.parse_args()
    tables, rng, ok = read("pvp.json"), random.Random(o.seed), True
    entries = [e for e in tables["entryButton"] if e["cost"] > 0]
    stake, highest = entries[0]["pvpPoint"], LEAGUES.index(o.pilots)
    for player in PLAYERS:
        won, points = zip(*(play_season(tables, player, stake, highest, rng) for _ in range(o.runs)))
        rate = statistics.fmean(won) / DUELS
        low = quantile(points, 0.05)  # nineteen of twenty seasons bring more
        reached = league(tables["PvPRankings"], low)
        gains = [rate * e["reward"] - e["cost"] for e in entries]
        passed = reached >= LEAGUES.index(player.goal) and min(gains) >= 0 and max(gains) <= MOST_GOLD
        ok &= passed
        pay = ", ".join(f"{gain:+,.1f} for {e['cost']:,}" for e, gain in zip(entries, gains))
        print(f"{'ok  ' if passed else 'MISS'} {player.name:8} wins {rate:.0%}, "
              f"has {statistics.fmean(points):,.0f} points, "
              f"at least {low:,} ({LEAGUES[reached]}, goal {player.goal}); a duel pays {pay}")
    return not ok


if __name__ == "__main__":
    raise SystemExit(main())
