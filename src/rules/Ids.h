#pragma once

// Each thing has its own type of number, so that a tank's never passes for an item's.
enum class TankId : int {};
enum class ItemId : int {};
enum class EquipId : int {};
enum class SuitId : int {};
enum class CrewId : int {};
enum class SetId : int {};   // a set of tanks
enum class UnitId : int {};  // an enemy unit of a monster table
enum class SkillId : int {};
enum class TalentId : int {};
enum class ChapterId : int {};
enum class SceneId : int {};
enum class CheckpointId : int {};
enum class TechnologyId : int {};
