sprite Sprite Assets/Currency/silver
