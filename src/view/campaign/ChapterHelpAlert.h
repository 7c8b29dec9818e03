#pragma once

void showCampaignRules();
