// Each day some tanks at a discount.
#include "view/Entrance.h"
#include "view/template/OfferDialog.h"
#include "widget/ViewStack.h"

namespace {

const Entrance blackMarketEntrance{
    ModuleType::BlackMarket, [] {
      openView<OfferDialog>(OfferDialog::Look{.shop = "black_market",
                                              .title = "Resources/shop/title_market.png",
                                              .hint = "每日0点换一批战车"});
    }};

}  // namespace
