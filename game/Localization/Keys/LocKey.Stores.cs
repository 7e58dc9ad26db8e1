/*
 * Gives the car shop, its detail page, the car visit, the club store and the item store their text
 * keys. Groups that look related, such as carshop and carshop_detail or clubstore and store, are
 * independent prefixes, and a text under one is not a fallback for the other. The class is
 * partial, so a constant's name must be unique across its parts or the build fails, but two names
 * holding the same key would compile unnoticed. Compare the values as well as the names when
 * adding one.
 */
namespace Vantor.Localization;

public static partial class LocKey
{
    public const string UiCarshopLabelBrowserwindowBrowserchromeToolbarNavbackButtonlabelText =
        "ui.carshop.label.browserwindow_browserchrome_toolbar_navback_buttonlabel_text";
    /// <summary>
    /// First of four keys that combine two buttons, homedealershipbutton and homemarketplacebutton,
    /// with two texts, actionlabel and namelabel. The names differ only near the end, so read the
    /// last two pieces before using one.
    /// </summary>
    public const string UiCarshopLabelBrowserwindowShoplistPagehostHomepageHomedealershipbuttonActionlabel =
        "ui.carshop.label.browserwindow_shoplist_pagehost_homepage_homedealershipbutton_actionlabel";
    public const string UiCarshopLabelBrowserwindowShoplistPagehostHomepageHomedealershipbuttonNamelabel =
        "ui.carshop.label.browserwindow_shoplist_pagehost_homepage_homedealershipbutton_namelabel";
    public const string UiCarshopLabelBrowserwindowShoplistPagehostHomepageHomemarketplacebuttonActionlabel =
        "ui.carshop.label.browserwindow_shoplist_pagehost_homepage_homemarketplacebutton_actionlabel";
    public const string UiCarshopLabelBrowserwindowShoplistPagehostHomepageHomemarketplacebuttonNamelabel =
        "ui.carshop.label.browserwindow_shoplist_pagehost_homepage_homemarketplacebutton_namelabel";
    public const string UiCarshopLabelBrowserwindowSiteheaderAccountboxAccountcaptionText =
        "ui.carshop.label.browserwindow_siteheader_accountbox_accountcaption_text";
    public const string UiCarshopLabelBrowserwindowSiteheaderSitebrandBrandnameText =
        "ui.carshop.label.browserwindow_siteheader_sitebrand_brandname_text";
    /// <summary>
    /// The four confirm dialog keys, for cancel, confirm, hint and title, recur under ui.carvisit
    /// with the same last segment. A changed wording in the shop dialog doesn't reach the visit
    /// dialog, as the lookup sees two unrelated keys.
    /// </summary>
    public const string UiCarshopLabelConfirmoverlayConfirmdialogCancelbuybuttonButtonlabel =
        "ui.carshop.label.confirmoverlay_confirmdialog_cancelbuybutton_buttonlabel";
    public const string UiCarshopLabelConfirmoverlayConfirmdialogConfirmbuybuttonButtonlabel =
        "ui.carshop.label.confirmoverlay_confirmdialog_confirmbuybutton_buttonlabel";
    public const string UiCarshopLabelConfirmoverlayConfirmdialogConfirmhint = "ui.carshop.label.confirmoverlay_confirmdialog_confirmhint";
    public const string UiCarshopLabelConfirmoverlayConfirmdialogConfirmtitle =
        "ui.carshop.label.confirmoverlay_confirmdialog_confirmtitle";
    /// <summary>
    /// Dealership and marketplace have the same three texts: door_desc, door_kicker and page_title.
    /// A text added for one side needs its own key on the other, as nothing is shared between them.
    /// </summary>
    public const string UiCarshopLabelDealershipDoorDesc = "ui.carshop.label.dealership_door_desc";
    public const string UiCarshopLabelDealershipDoorKicker = "ui.carshop.label.dealership_door_kicker";
    public const string UiCarshopLabelDealershipPageTitle = "ui.carshop.label.dealership_page_title";
    public const string UiCarshopLabelMarketplaceDoorDesc = "ui.carshop.label.marketplace_door_desc";
    public const string UiCarshopLabelMarketplaceDoorKicker = "ui.carshop.label.marketplace_door_kicker";
    public const string UiCarshopLabelMarketplacePageTitle = "ui.carshop.label.marketplace_page_title";
    /// <summary>
    /// The navigation keys use the short words dealer and market, while the door and page keys
    /// spell out dealership and marketplace. A key put together from one word for both uses would
    /// miss.
    /// </summary>
    public const string UiCarshopLabelNavDealer = "ui.carshop.label.nav_dealer";
    public const string UiCarshopLabelNavHome = "ui.carshop.label.nav_home";
    public const string UiCarshopLabelNavMarket = "ui.carshop.label.nav_market";
    /// <summary>
    /// The apostrophe is simply left out, giving todays. ContentLocalization.AssetKey works
    /// differently: it turns an apostrophe into an underscore, so "Today's" would become today_s.
    /// These ui keys can't be produced by passing a title through that method.
    /// </summary>
    public const string UiCarshopLabelTodaysFindTag = "ui.carshop.label.todays_find_tag";

    /// <summary>
    /// The underscore belongs to the second segment, carshop_detail. The name UiCarshopDetailLabel
    /// could equally stand for ui.carshop.detail.label, so take the key from the value. The prefix
    /// "ui.carshop." with its closing dot doesn't cover this group.
    /// </summary>
    public const string UiCarshopDetailLabelBuyrowPricecaption = "ui.carshop_detail.label.buyrow_pricecaption";
    public const string UiCarshopDetailLabelOptionscardOptionsheader = "ui.carshop_detail.label.optionscard_optionsheader";
    public const string UiCarshopDetailLabelSpeccardSpecheader = "ui.carshop_detail.label.speccard_specheader";
    /// <summary>
    /// The rows count from zero, so specrow0 is the first and specrow6 the seventh. The number sits
    /// in the middle of the key, before _label, and stays attached to specrow in the name as well.
    /// </summary>
    public const string UiCarshopDetailLabelSpeccardSpecrow0Label = "ui.carshop_detail.label.speccard_specrow0_label";
    public const string UiCarshopDetailLabelSpeccardSpecrow1Label = "ui.carshop_detail.label.speccard_specrow1_label";
    public const string UiCarshopDetailLabelSpeccardSpecrow2Label = "ui.carshop_detail.label.speccard_specrow2_label";
    public const string UiCarshopDetailLabelSpeccardSpecrow3Label = "ui.carshop_detail.label.speccard_specrow3_label";
    public const string UiCarshopDetailLabelSpeccardSpecrow4Label = "ui.carshop_detail.label.speccard_specrow4_label";
    public const string UiCarshopDetailLabelSpeccardSpecrow5Label = "ui.carshop_detail.label.speccard_specrow5_label";
    public const string UiCarshopDetailLabelSpeccardSpecrow6Label = "ui.carshop_detail.label.speccard_specrow6_label";
    public const string UiCarshopDetailLabelWheelcardWheelcaption = "ui.carshop_detail.label.wheelcard_wheelcaption";
    public const string UiCarshopDetailLabelWishlistrowVisitbuttonButtonlabel =
        "ui.carshop_detail.label.wishlistrow_visitbutton_buttonlabel";

    /// <summary>
    /// Same last segment as the matching ui.carshop key, with only carvisit in place of carshop.
    /// Passing the wrong one compiles and may even look right for as long as both texts happen to
    /// be equal.
    /// </summary>
    public const string UiCarvisitLabelConfirmoverlayConfirmdialogCancelbuybuttonButtonlabel =
        "ui.carvisit.label.confirmoverlay_confirmdialog_cancelbuybutton_buttonlabel";
    public const string UiCarvisitLabelConfirmoverlayConfirmdialogConfirmbuybuttonButtonlabel =
        "ui.carvisit.label.confirmoverlay_confirmdialog_confirmbuybutton_buttonlabel";
    public const string UiCarvisitLabelConfirmoverlayConfirmdialogConfirmhint =
        "ui.carvisit.label.confirmoverlay_confirmdialog_confirmhint";
    public const string UiCarvisitLabelConfirmoverlayConfirmdialogConfirmtitle =
        "ui.carvisit.label.confirmoverlay_confirmdialog_confirmtitle";
    public const string UiCarvisitLabelSafeareaDraghintLabel = "ui.carvisit.label.safearea_draghint_label";

    /// <summary>
    /// Hangers and steering are also departments under ui.store.department, with separate keys. The
    /// stickers and wheels departments have no retail_ key here, so the two lists can't be mapped
    /// onto each other piece by piece.
    /// </summary>
    public const string UiClubstoreLabelRetailHangers = "ui.clubstore.label.retail_hangers";
    public const string UiClubstoreLabelRetailHeader = "ui.clubstore.label.retail_header";
    public const string UiClubstoreLabelRetailSteering = "ui.clubstore.label.retail_steering";
    /// <summary>
    /// The last segment is one long run of words joined by underscores, with no dot after label.
    /// Splitting at the dots gives four segments however deep the run goes, and a change to a
    /// single word in it makes a different key.
    /// </summary>
    public const string UiClubstoreLabelScrollviewViewportContentDailycarcardDailycarpurchasePurchasepanelOwnedbadgeLabel =
        "ui.clubstore.label.scrollview_viewport_content_dailycarcard_dailycarpurchase_purchasepanel_ownedbadge_label";
    public const string UiClubstoreLabelScrollviewViewportContentFooterRestorebuttonLabel =
        "ui.clubstore.label.scrollview_viewport_content_footer_restorebutton_label";
    public const string UiClubstoreLabelScrollviewViewportContentIapheader = "ui.clubstore.label.scrollview_viewport_content_iapheader";
    public const string UiClubstoreLabelScrollviewViewportContentSpecialheader =
        "ui.clubstore.label.scrollview_viewport_content_specialheader";
    public const string UiClubstoreLabelScrollviewViewportContentStyleheader =
        "ui.clubstore.label.scrollview_viewport_content_styleheader";
    /// <summary>
    /// Three keys are close in meaning: this one, ui.store.header.daily_car and
    /// ui.store.status.daily_car. The last two even end alike, so the group is what decides which
    /// text is shown.
    /// </summary>
    public const string UiClubstoreLabelTodaysCar = "ui.clubstore.label.todays_car";

    public const string UiStoreActionBuy = "ui.store.action.buy";
    public const string UiStoreActionCatalogue = "ui.store.action.catalogue";
    /// <summary>
    /// Favorite and unfavorite are two keys, not one text with a switch. The caller has to choose
    /// between them by the current state; the same goes for front and rear.
    /// </summary>
    public const string UiStoreActionFavorite = "ui.store.action.favorite";
    public const string UiStoreActionFront = "ui.store.action.front";
    public const string UiStoreActionRear = "ui.store.action.rear";
    public const string UiStoreActionSave = "ui.store.action.save";
    /// <summary>
    /// One letter longer than save above, both in the key and in the constant's name. Check the
    /// ending when picking from a completion list, as either compiles.
    /// </summary>
    public const string UiStoreActionSaved = "ui.store.action.saved";
    public const string UiStoreActionTryOn = "ui.store.action.try_on";
    public const string UiStoreActionUnfavorite = "ui.store.action.unfavorite";
    public const string UiStoreDepartmentHangers = "ui.store.department.hangers";
    public const string UiStoreDepartmentSteering = "ui.store.department.steering";
    public const string UiStoreDepartmentStickers = "ui.store.department.stickers";
    public const string UiStoreDepartmentWheels = "ui.store.department.wheels";
    public const string UiStoreHeaderDailyCar = "ui.store.header.daily_car";
    public const string UiStoreHeaderTodaysFeature = "ui.store.header.todays_feature";
    public const string UiStoreHeaderTodaysStock = "ui.store.header.todays_stock";
    public const string UiStoreHeaderTurntablePreview = "ui.store.header.turntable_preview";
    public const string UiStoreHeaderUsedMarketPreview = "ui.store.header.used_market_preview";
    public const string UiStoreHintBrowseProducts = "ui.store.hint.browse_products";
    public const string UiStoreHintBrowseRims = "ui.store.hint.browse_rims";
    public const string UiStoreHintDragScroll = "ui.store.hint.drag_scroll";
    public const string UiStoreHintScrollDisabled = "ui.store.hint.scroll_disabled";
    /// <summary>
    /// Spelled catalog here but catalogue in ui.store.action.catalogue and
    /// ui.store.label.view_catalogue. The spelling is part of the key, so evening it out means
    /// changing the translations in the same step.
    /// </summary>
    public const string UiStoreItemCatalogEmpty = "ui.store.item.catalog_empty";
    public const string UiStoreItemChooseFrontRear = "ui.store.item.choose_front_rear";
    public const string UiStoreItemNoItems = "ui.store.item.no_items";
    public const string UiStoreItemYourCar = "ui.store.item.your_car";
    public const string UiStoreLabelEyebrow = "ui.store.label.eyebrow";
    public const string UiStoreLabelInStore = "ui.store.label.in_store";
    public const string UiStoreLabelItems = "ui.store.label.items";
    public const string UiStoreLabelNewIn = "ui.store.label.new_in";
    /// <summary>
    /// The same words end ui.store.page.new_stock_in, which is a different key. The shorter new_in
    /// above is different again, so these are three texts to keep in step by hand.
    /// </summary>
    public const string UiStoreLabelNewStockIn = "ui.store.label.new_stock_in";
    public const string UiStoreLabelOnTheShelf = "ui.store.label.on_the_shelf";
    public const string UiStoreLabelPreview = "ui.store.label.preview";
    public const string UiStoreLabelSets = "ui.store.label.sets";
    public const string UiStoreLabelViewCatalogue = "ui.store.label.view_catalogue";
    public const string UiStoreOwnedClubFirst = "ui.store.owned.club_first";
    public const string UiStoreOwnedClubOwned = "ui.store.owned.club_owned";
    /// <summary>
    /// Many and one are separate keys, and a constant knows nothing of the count, so the choice
    /// between them has to be made before the lookup. The other_ and sets_ keys work in the same
    /// pairs. Many comes first by alphabet, so don't read the order as one, then many.
    /// </summary>
    public const string UiStoreOwnedCopiesMany = "ui.store.owned.copies_many";
    public const string UiStoreOwnedCopiesOne = "ui.store.owned.copies_one";
    public const string UiStoreOwnedLevelLocked = "ui.store.owned.level_locked";
    public const string UiStoreOwnedOtherMany = "ui.store.owned.other_many";
    public const string UiStoreOwnedOtherOne = "ui.store.owned.other_one";
    public const string UiStoreOwnedPreviewBeforeBuying = "ui.store.owned.preview_before_buying";
    public const string UiStoreOwnedSetsMany = "ui.store.owned.sets_many";
    public const string UiStoreOwnedSetsOne = "ui.store.owned.sets_one";
    public const string UiStoreOwnedStickerOut = "ui.store.owned.sticker_out";
    public const string UiStoreOwnedStickerSealed = "ui.store.owned.sticker_sealed";
    public const string UiStoreOwnedStickerUnused = "ui.store.owned.sticker_unused";
    /// <summary>
    /// The stock keys form a grid of three by two: in, new and out, each plain and with _owned
    /// added. Stock_in is also the beginning of stock_in_owned, so a plain text replace on the
    /// short key changes the long one too.
    /// </summary>
    public const string UiStoreOwnedStockIn = "ui.store.owned.stock_in";
    public const string UiStoreOwnedStockInOwned = "ui.store.owned.stock_in_owned";
    public const string UiStoreOwnedStockNew = "ui.store.owned.stock_new";
    public const string UiStoreOwnedStockNewOwned = "ui.store.owned.stock_new_owned";
    public const string UiStoreOwnedStockOut = "ui.store.owned.stock_out";
    public const string UiStoreOwnedStockOutOwned = "ui.store.owned.stock_out_owned";
    public const string UiStorePageNewStockIn = "ui.store.page.new_stock_in";
    public const string UiStorePageNumber = "ui.store.page.number";
    public const string UiStorePageScroll = "ui.store.page.scroll";
    /// <summary>
    /// The popup has separate keys for a part and a sticker, apart from the general
    /// ui.store.action.buy. Changing the general text leaves both of these untouched.
    /// </summary>
    public const string UiStorePopupBuyPart = "ui.store.popup.buy_part";
    public const string UiStorePopupBuySticker = "ui.store.popup.buy_sticker";
    public const string UiStorePopupCancel = "ui.store.popup.cancel";
    public const string UiStorePopupClubStickerNote = "ui.store.popup.club_sticker_note";
    public const string UiStorePopupClubSubtitle = "ui.store.popup.club_subtitle";
    public const string UiStorePopupCrateNote = "ui.store.popup.crate_note";
    public const string UiStorePopupFinishButton = "ui.store.popup.finish_button";
    /// <summary>
    /// Three finish keys are easy to mix up: finish_button, finish_button_locked and finish_locked.
    /// Two of them end in locked, and only the word button separates those two.
    /// </summary>
    public const string UiStorePopupFinishButtonLocked = "ui.store.popup.finish_button_locked";
    public const string UiStorePopupFinishCopyNote = "ui.store.popup.finish_copy_note";
    public const string UiStorePopupFinishKeptNote = "ui.store.popup.finish_kept_note";
    public const string UiStorePopupFinishLocked = "ui.store.popup.finish_locked";
    public const string UiStorePopupFinishPick = "ui.store.popup.finish_pick";
    public const string UiStorePopupFinishStickers = "ui.store.popup.finish_stickers";
    public const string UiStorePopupNotEnoughSilver = "ui.store.popup.not_enough_silver";
    public const string UiStorePopupOwnMore = "ui.store.popup.own_more";
    /// <summary>
    /// Short_silver and not_enough_silver are two keys of the same group with nearly the same
    /// meaning. Neither stands in for the other in a lookup, so a translation needs both.
    /// </summary>
    public const string UiStorePopupShortSilver = "ui.store.popup.short_silver";
    public const string UiStorePopupStickerCategory = "ui.store.popup.sticker_category";
    public const string UiStorePopupVinylNote = "ui.store.popup.vinyl_note";
    public const string UiStoreStatusDailyCar = "ui.store.status.daily_car";
    public const string UiStoreStatusItemFocusedBack = "ui.store.status.item_focused_back";
    public const string UiStoreStatusItemFocusedPreview = "ui.store.status.item_focused_preview";
    public const string UiStoreStatusPreviewFailed = "ui.store.status.preview_failed";
    public const string UiStoreStatusPreviewOnly = "ui.store.status.preview_only";
    public const string UiStoreStatusTapToFocus = "ui.store.status.tap_to_focus";
    /// <summary>
    /// The second Ui in the name comes from the key's last segment, ui_item_selected, and is not a
    /// repeated prefix. Dropping it from the name would break the rule that the name mirrors the
    /// key.
    /// </summary>
    public const string UiStoreStatusUiItemSelected = "ui.store.status.ui_item_selected";
    public const string UiStoreTagNew = "ui.store.tag.new";
    /// <summary>
    /// Titles and hints say rims, while the department key says wheels. The key words are not
    /// interchangeable, so search for both when looking for the texts of this section.
    /// </summary>
    public const string UiStoreTitleRims = "ui.store.title.rims";
}
