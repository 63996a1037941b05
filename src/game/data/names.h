/*
 * Defines the numbered enums for items, ships, drones, pilots, boxes, tutorials, unlocks and the
 * store. Several describe the same things in different orders, so a number from one is not
 * generally valid in another.
 */
#pragma once

// Enums shared by saves, level data, prices and rewards. Saves store them by number: only append new values.

enum class ITEM_NAME {
    // The ship pieces don't follow SHIP_NAME: PROXIMO_PIECES is 3 and FIZARD_PIECES 4, but the
    // ships are 4 and 3.
    VALIANT_PIECES,
    SPITFIRE_PIECES,
    REDTAIL_PIECES,
    PROXIMO_PIECES,
    FIZARD_PIECES,
    CRYO_PIECES,
    CORSAIR_PIECES,
    PLACEHOLDER_PIECE,
    CORVUS_PIECES,
    TEMPEST_PIECES,   // the last of the ship pieces
    // The five cards from here run in the order of PILOT_SKILL, offset by 10: SHIELD is 3 and
    // SHIELD_CARD 13.
    GUNERY_CARD,
    MISSILE_CARD,
    OVERLOAD_CARD,
    SHIELD_CARD,
    MAGNET_CARD,
    CRYSTAL_SMALL_AMOUNT,
    CRYSTAL_MEDIUM_AMOUNT,
    GOLD_BOOST,
    DAMAGE_BOOST,
    SHIELD_BOOST,
    GOLD_SMALL_AMOUNT,
    PIECE,
    ENTRY,
    HERO_VANTOR,
    BRAVE_PILOT,
    DAILY_GIFT,
    TRAINING_CARD,
    OVERLOAD_BOOST,
    DAMEGE_BUFF,
    GOLD_BUFF,
    FREE_REVIVE,
    SUPPLY_BOX,
    RANDOM_BOOSTER,
    RANDOM_RARE_SHIP,
    RANDOM_EPIC_SHIP,
    // The drone parts match DRONE_NAME in order: Kestrel is 2 and KESTREL_PART 37, an offset of
    // 35.
    FALCON_PART,
    GROSBEAK_PART,
    KESTREL_PART,
    NIGHTHAWK_PART,
    HORNET_PART,
    NONE_ITEM,
};

enum class SHIP_NAME { VALIANT, SPITFIRE, REDTAIL, FIZARD, PROXIMO, TEMPEST, CORVUS, CRYO };

enum class SHIP_RARITY { COMMON, RARE, EPIC };

// The gap before Empty leaves 5 to 99 for new drones, which go after Hornet without moving Empty.
enum class DRONE_NAME { Falcon, Grosbeak, Kestrel, Nighthawk, Hornet, Empty = 100 };

enum class ITEM_TYPE { COMMON, RARE, EPIC, OTHER };

// Boosters that can be activated before a level.
enum class BOOSTER_TYPE { SHIELD, OVERLOAD, GUN };

// The order differs from PILOT_SKILL: overload is 1 here but 2 there.
enum class TRANING_TYPE { PILOT_GUN, PILOT_OVERLOAD, PILOT_SHIELD, PILOT_MISSILE, PILOT_WEALTH, PILOT_DRONES };

enum class PILOT_SKILL { GUNNERY, MISSILE, OVERLOAD, SHIELD, MAGNET };

enum class BOX_TYPE {
    // The ship boxes follow SHIP_NAME shifted by one, because the classic box takes 0: CRYO is 7
    // and CRYO_BOX 8.
    CLASSIC_BOX,
    VALIANT_BOX,
    SPITFIRE_BOX,
    REDTAIL_BOX,
    FIZARD_BOX,
    PROXIMO_BOX,
    TEMPEST_BOX,
    CORVUS_BOX,
    CRYO_BOX,
};

enum class TutorialData {
    UpgradeShip,
    UnlockShip,
    SelectNewShip,
    EvolveShip,
    Gacha,
    DailyQuest,
    Achievement,
    Endless,
    PilotTraining,
    Booster,
    BackToCampaign,
    UnlockDrone,
    UnlockHardMode,
    // Equals the number of tutorials above it, 13, as long as new ones are added directly before
    // it.
    MAX,
};

// Features unlocked by campaign progress.
enum class UNLOCK_PROGRESS {
    UNLOCK_CAMPAIGN_MAP,
    UNLOCK_UPGRADESHIP,
    UNLOCK_EVOLVESHIP,
    UNLOCK_GACHA,
    UNLOCK_QUEST,
    UNLOCK_SHOP,
    UNLOCK_SPITFIRE,
    UNLOCK_ENDLESS,
    UNLOCK_PILOT_TRAINING,
    UNLOCK_REDTAIL,
    HAS_NEW_SHIP,
    UNLOCK_CAMPAIGN_HARD,
};

// Balance variants.
enum class FormulaType { HighInflation, LowInflation, AS1, Low, Medium, High, ExHigh };

// The packs that the store offers.
enum class TypeCrystalsPacks {
    StarterPack,
    ReinforcementPack,
    SubscriptionPack,
    Crystal,
    SurvivalKit,
    EnhancementPack,
    BravePack,
    EvolvePackRareShip,
    EvolvePackEpicShip,
    None,
};

// Gold and GoldAds also occur in ItemSupplyType, with other numbers: GoldAds is 2 here and 8
// there.
enum class ItemSupplyTypeCurrency { Gold, Crystal, GoldAds };

enum class ItemSupplyType {
    BoostersX5,
    Gold,
    Buff,
    ShipParts,
    PilotTrainingCard,
    BoostersX10,
    ClassicBox,
    FreeRevive,
    GoldAds,
    DroneParts,
};
