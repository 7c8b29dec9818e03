#pragma once

// What players do. Tasks, events, legions and mails listen: see `ActListener` in server/Feature.h.
// The comment says what `what` and `count` of an announcement mean where it isn't plain. A feature
// announces its act once and knows none of the listeners.
//
// Players' counts are stored by these numbers: add new acts before `End`. Acts whose `count` isn't
// 1 are named in `measureOf` (Tally.cpp); a life of 180 days checks that each is announced.
enum class Act : int {
  LoggedIn,           // once a day
  LevelReached,       // count: the new level
  FoughtCheckpoint,   // won or lost; count: rounds of a sweep; what: the checkpoint
  ClearedCheckpoint,  // for the first time; what: the checkpoint
  Trained,            // a timed training was started; what: the tank
  TrainedRapidly,     // what: the tank
  ReformedTank,       // what: the tank
  AdvancedTank,       // what: the tank
  ResearchedTechnology,
  StrengthenedEquip,  // what: the equipment's id in `equip`
  UpgradedAlloy,
  BoughtAlloy,     // or a chest of them
  DecomposedTank,  // count: copies; what: the tank
  DecomposedEquip,
  RecruitedInField,  // count: the draws
  RecruitedOnLine,   // at the firing line; count: the draws
  RecruitedTank,     // in either way; what: the tank
  GainedTank,        // what: the tank
  GainedEquip,       // what: the equipment's id in `equip`
  ChallengedArena,
  WonArena,
  ReachedArenaPlace,  // count: the place
  FoughtClassic,      // what: the battle's play type
  TripledClassicAward,
  WonExpedition,  // one stop
  FinishedExpedition,
  RepelledInvasion,
  FoughtBunker,   // what: the floor
  ClearedBunker,  // what: the floor
  ClaimedBunkerDaily,
  ChallengedSoulRoad,
  ClaimedSoulRoadDaily,
  ChallengedLoneHero,
  PlunderedMine,
  HarvestedRareMine,  // only a full one
  EscortedLegion,
  FoughtWorldBoss,  // count: the place in its ranking
  FoughtGroupBattle,
  UsedItem,  // what: the item
  AteMeal,
  TookSupply,
  DrewFromTreasury = 42,
  WroteToService,   // a mail to the customer service
  Recharged,        // count: diamonds, without any extra
  BoughtMonthCard,  // what: the card
  SpentDiamonds,    // count: diamonds
  HarvestedMine,    // an ordinary harvest
  FinishedBunkerRun,
  BoostedAtWorldBoss,
  EscortPlundered,  // a legion's escort was robbed
  JoinedLegion,
  FoughtLegionWar,
  FoughtLegionBoss,
  JoinedMobilisation,
  JoinedParty,
  HarvestedFarm,
  InspectedTroops,
  FoughtWarPicture,
  FoughtOlympics,
  FoughtCrossServer,
  RevengedPlunder,
  FinishedMission,  // what: the mission
  SignedIn,
  AnsweredQuiz,
  Studied,      // for the military rank
  Promoted,     // count: the new military rank
  DrewCrew,     // count: the draws
  RaisedSoul,   // what: the soul
  RaisedSet,    // of tanks; what: the set
  BoughtGoods,  // count: pieces; what: the offer
  SharedFight,
  Chatted,
  SpentEnergy,  // count: energy
  End,
};
